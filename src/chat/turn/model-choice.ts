import type { QueryClient } from "@tanstack/react-query";

import { QO } from "@/api/queries";

import type { MediaModel } from "@/models/media-models";
import { effectiveModel, useModel } from "@/models/model-store";

/** What the user has chosen to answer the next prompt. */
export type ModelChoice = {
  /** The text model, also while the service chooses by itself. */
  model: string;
  mediaModel?: MediaModel;
  isMagic: boolean;
};

/** Nothing while no model is known, when nothing can be sent. */
export function currentModelChoice(queryClient: QueryClient): ModelChoice | undefined {
  const choice = useModel.getState();
  const model = effectiveModel(choice);
  const settings = queryClient.getQueryData(QO.UserSettings.queryKey)?.data;
  return model
    ? { model, mediaModel: choice.selectedMediaModel, isMagic: settings?.zephalMagic?.isEnabled ?? false }
    : undefined;
}
