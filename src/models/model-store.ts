import { create } from "zustand";

import type { TextModel } from "@/api/models";
import { persisted } from "@/utils/persisted";

import type { MediaModel } from "./media-models";

/** Stands for automatic choice among the models. */
export const AUTO_MODEL = { id: "auto", importance: 9999 } as const;

type ModelState = {
  /** The most important first. */
  models: TextModel[];
  /** Picked on this device; outlives the account. */
  pickedModel?: string;
  /** Chosen in the account's settings. */
  accountModel?: string;
  selectedMediaModel?: MediaModel;
  /** Whether automatic choice has been on on this device once. */
  isMagicDefaulted: boolean;
  setModels: (models: TextModel[]) => void;
  setAccountModel: (id?: string) => void;
  setSelectedModel: (id: string) => void;
  /** Chooses a model, or none when it was chosen already. */
  toggleMediaModel: (model: MediaModel) => void;
  markMagicDefaulted: () => void;
};

export const useModel = create<ModelState>()(
  persisted(
    (set) => ({
      models: [],
      isMagicDefaulted: false,
      setModels: (models) => set({ models }),
      setAccountModel: (accountModel) => set({ accountModel }),
      setSelectedModel: (pickedModel) => set({ pickedModel }),
      toggleMediaModel: (model) =>
        set(({ selectedMediaModel }) => ({
          selectedMediaModel: selectedMediaModel?.id === model.id ? undefined : model,
        })),
      markMagicDefaulted: () => set({ isMagicDefaulted: true }),
    }),
    {
      name: "model",
      scope: "device",
      version: 1,
      partialize: ({ pickedModel, isMagicDefaulted }) => ({ pickedModel, isMagicDefaulted }),
    },
  ),
);

/** The text model that answers: the wanted one, else the best that the list offers. */
export function effectiveModel({
  models,
  pickedModel,
  accountModel,
}: Pick<ModelState, "models" | "pickedModel" | "accountModel">): string | undefined {
  const wanted = pickedModel ?? accountModel;
  const model =
    models.find(({ id }) => id === wanted) ??
    models.find((candidate) => candidate.default) ??
    models.find(({ paid }) => !paid) ??
    models[0];
  return model?.id;
}

export const useSelectedModel = () => useModel(effectiveModel);
