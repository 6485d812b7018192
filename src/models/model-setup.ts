import { useMutation, useQuery, useQueryClient } from "@tanstack/react-query";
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
  const queryClient = useQueryClient();
  const { isEnabled, isLoaded } = useMagicSwitch();
  const isDefaulted = useModel((state) => state.isMagicDefaulted);
  const isSwitchingOn = useRef(false);
  // Sent in turn with the user's own changes, but unlike those not shown before it is saved: magic would count as on.
  const { mutationFn, scope, networkMode } = MO.UserSettingsUpdate;
  const { mutateAsync: updateSettings } = useMutation({ mutationFn, scope, networkMode });

  useEffect(() => {
    const { markMagicDefaulted } = useModel.getState();
    async function switchOn() {
      isSwitchingOn.current = true;
      try {
        await updateSettings({ body: { zephalMagic: { isEnabled: true } } });
        markMagicDefaulted();
        void queryClient.invalidateQueries({ queryKey: QO.UserSettings.queryKey });
      } catch (failure) {
        logger.error(failure, "ERROR/MODEL/MAGIC_DEFAULT_FAILED");
      }
      isSwitchingOn.current = false;
    }
    if (!isLoaded || isDefaulted) return;
    if (isEnabled) markMagicDefaulted();
    else if (!isSwitchingOn.current) void switchOn();
  }, [isDefaulted, isEnabled, isLoaded, queryClient, updateSettings]);

  useEffect(() => {
    if (isEnabled) useMagic.getState().setOffNewChats(0);
  }, [isEnabled]);
}
