import { useQuery } from "@tanstack/react-query";
import { useEffect, type ReactNode } from "react";

import type { TextModel } from "@/api/models";
import { QO } from "@/api/queries";
import { logger } from "@/utils/logger";

import { useModel } from "./model-store";

interface ModelProviderProps {
  /** Offered until the catalogue has been loaded once. */
  models: TextModel[];
  children: ReactNode;
}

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
  useEffect(() => useModel.getState().setAccountModel(accountModel), [accountModel]);
  return children;
}
