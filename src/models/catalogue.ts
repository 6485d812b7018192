import { useQuery, type QueryClient } from "@tanstack/react-query";

import type { TextModel } from "@/api/models";
import { QO } from "@/api/queries";
import { currentSettings, useUserSettings } from "@/api/user-settings";
import { t, useText, type Translate } from "@/i18n";

import { fallbackModels } from "./fallback-models";
import type { MediaModel } from "./media-models";
import { useModel } from "./model-store";

const modelsOf = (catalogue: TextModel[] | undefined, translate: Translate): readonly TextModel[] =>
  catalogue?.length ? catalogue : fallbackModels(translate);

/** The wanted text model, else the default, else the first free one, else the first. */
const pickModel = (models: readonly TextModel[], wanted: string | undefined): TextModel | undefined =>
  models.find(({ id }) => id === wanted) ??
  models.find((model) => model.default) ??
  models.find(({ paid }) => !paid) ??
  models[0];

/** The text models, the most important first. */
export function useModels(): readonly TextModel[] {
  const translate = useText();
  const { data: catalogue } = useQuery(QO.ModelCatalog);
  return modelsOf(catalogue, translate);
}

/** The text model that answers while magic is off. */
export function useSelectedModel(): TextModel | undefined {
  const { data: settings } = useUserSettings();
  const picked = useModel(({ pickedModel }) => pickedModel);
  return pickModel(useModels(), picked ?? settings?.aiModel);
}

/** What the user has chosen to answer the next prompt. */
export type ModelChoice = {
  /** The text model that the user has chosen, even while magic is on. */
  model: string;
  mediaModel?: MediaModel;
  /** Undefined until the settings are loaded. */
  isMagic?: boolean;
};

/** The current choice, for code outside views. */
export function currentModelChoice(queryClient: QueryClient): ModelChoice | undefined {
  const { pickedModel, selectedMediaModel } = useModel.getState();
  const settings = currentSettings(queryClient);
  const models = modelsOf(queryClient.getQueryData(QO.ModelCatalog.queryKey), t);
  const model = pickModel(models, pickedModel ?? settings?.aiModel);
  const isMagic = settings && (settings.zephalMagic?.isEnabled ?? false);
  return model && { model: model.id, mediaModel: selectedMediaModel, isMagic };
}
