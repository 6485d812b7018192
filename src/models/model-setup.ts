import { useMutation, useQuery } from "@tanstack/react-query";
import { useEffect, useRef } from "react";

import { MO } from "@/api/mutations";
import { QO } from "@/api/queries";
import { logger } from "@/utils/logger";

import { useMagic, useMagicSwitch } from "./magic";
import { useModel } from "./model-store";

/** Loads the model catalogue and switches magic on by default. Runs while a user is signed in. */
export function useModelSetup(): void {
  const { error } = useQuery(QO.ModelCatalog);
  useEffect(() => {
    if (error) logger.error(error, "ERROR/MODEL/CATALOG_LOAD_FAILED");
  }, [error]);
  useMagicByDefault();
}

/** Switches magic on once for each device. After that, only the user switches it. */
function useMagicByDefault(): void {
  const { isEnabled, isLoaded } = useMagicSwitch();
  const isDefaulted = useModel((state) => state.isMagicDefaulted);
  const isSwitchingOn = useRef(false);
  const { mutateAsync: updateSettings } = useMutation(MO.UserSettingsUpdate);

  useEffect(() => {
    const { markMagicDefaulted } = useModel.getState();
    async function switchOn() {
      isSwitchingOn.current = true;
      try {
        // If it showed before it is saved, magic would count as on.
        await updateSettings({ body: { zephalMagic: { isEnabled: true } }, isHidden: true });
        markMagicDefaulted();
      } catch (failure) {
        logger.error(failure, "ERROR/MODEL/MAGIC_DEFAULT_FAILED");
      }
      isSwitchingOn.current = false;
    }
    if (!isLoaded || isDefaulted) return;
    if (isEnabled) markMagicDefaulted();
    else if (!isSwitchingOn.current) void switchOn();
  }, [isDefaulted, isEnabled, isLoaded, updateSettings]);

  useEffect(() => {
    if (isEnabled) useMagic.getState().setOffNewChats(0);
  }, [isEnabled]);
}
