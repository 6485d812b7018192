import * as v from "valibot";

import { deviceStore, resetOnSignOut } from "@/utils/stores";

import type { MediaModel } from "./media-models";

type ModelState = {
  /** Kept on this device, even after a sign-out. */
  pickedModel?: string;
  selectedMediaModel?: MediaModel;
  /** Whether magic has been switched on by default on this device, which happens only once. */
  isMagicDefaulted: boolean;
  setPickedModel: (id: string) => void;
  /** Selects a model, or deselects it if it is selected. */
  toggleMediaModel: (model: MediaModel) => void;
  markMagicDefaulted: () => void;
};

/**
 * The models that the user has chosen on this device. The server has the list of models and the account's preference.
 */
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
resetOnSignOut(() => useModel.setState({ selectedMediaModel: undefined }));
