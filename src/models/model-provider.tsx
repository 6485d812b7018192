import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useEffect, useRef, type ReactNode } from "react";

import { setZephalMagic } from "@/api/chats";
import type { TextModel } from "@/api/models";
import { QO } from "@/api/queries";
import { logger } from "@/utils/logger";

import { useAutoModel, useMagic } from "./magic";
import { useModel } from "./model-store";

type ModelProviderProps = {
  /** Offered until the catalogue has been loaded once. */
  models: TextModel[];
  children: ReactNode;
};

/** Keeps the choice of models in step with the service while a user is signed in. */
export function ModelProvider({ models: fallback, children }: ModelProviderProps) {
  const { data: catalogue, error } = useQuery(QO.ModelCatalog);
  const { data: settings } = useQuery(QO.UserSettings);
  const models = catalogue?.length ? catalogue : fallback;
  const accountModel = settings?.aiModel;

  useEffect(() => {
    if (error) logger.error(error, "ERROR/MODEL/CATALOG_LOAD_FAILED");
  }, [error]);
  useEffect(() => useModel.getState().setModels(models), [models]);
  useMagicByDefault();
  useEffect(() => useModel.getState().setAccountModel(accountModel), [accountModel]);
  return children;
}

/** Every device begins with automatic choice, once: after that it is the user's to switch. */
function useMagicByDefault(): void {
  const queryClient = useQueryClient();
  const { isEnabled, isLoaded } = useAutoModel();
  const isDefaulted = useModel((state) => state.isMagicDefaulted);
  const isSwitchingOn = useRef(false);

  useEffect(() => {
    const { markMagicDefaulted } = useModel.getState();
    async function switchOn() {
      isSwitchingOn.current = true;
      try {
        await setZephalMagic(true);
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
  }, [isDefaulted, isEnabled, isLoaded, queryClient]);

  useEffect(() => {
    if (isEnabled) useMagic.getState().setOffNewChats(0);
  }, [isEnabled]);
}
