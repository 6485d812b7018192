import * as v from "valibot";

import { deviceStore } from "@/utils/stores";

import type { MediaModel } from "./media-models";

type ModelState = {
  /** Picked on this device; outlives the account. */
  pickedModel?: string;
  selectedMediaModel?: MediaModel;
  /** Whether magic has been on on this device once. */
  isMagicDefaulted: boolean;
  setPickedModel: (id: string) => void;
  /** Chooses a model, or none when it was chosen already. */
  toggleMediaModel: (model: MediaModel) => void;
  markMagicDefaulted: () => void;
};

/** What the user has picked here. What can be picked, and what the account prefers, is the service's to say. */
export const useModel = deviceStore<ModelState>()(
  (set) => ({
    isMagicDefaulted: false,
    setPickedModel: (pickedModel) => set({ pickedModel }),
    toggleMediaModel: (model) =>
      set(({ selectedMediaModel }) => ({
        selectedMediaModel: selectedMediaModel?.id === model.id ? undefined : model,
      })),
    markMagicDefaulted: () => set({ isMagicDefaulted: true }),
  }),
  {
    name: "model",
    kept: { pickedModel: v.optional(v.string()), selectedMediaModel: false, isMagicDefaulted: v.boolean() },
  },
);
