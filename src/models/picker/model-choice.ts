import { useMutation } from "@tanstack/react-query";
import { useState } from "react";

import { MO } from "@/api/mutations";
import { analytics } from "@/utils/analytics";
import { hapticEngage, hapticSelect } from "@/utils/haptics";

import { useModels, useSelectedModel, type ModelChoice } from "../catalogue";
import { useMagicSwitch } from "../magic";
import { celebrateMagic } from "../magic-moment";
import type { MediaModel } from "../media-models";
import { useModel } from "../model-store";

/** While magic is on, the text model makes no difference. */
const isSameChoice = (one: ModelChoice, other: ModelChoice): boolean =>
  one.isMagic === other.isMagic &&
  one.mediaModel?.id === other.mediaModel?.id &&
  (other.isMagic || one.model === other.model);

/** The models for the next prompt, and functions to choose them. Each choice takes effect at once. */
export function useModelChoice() {
  const { isEnabled: isMagic, isLoaded, isSettled, setEnabled } = useMagicSwitch();
  const { mutate: updateSettings } = useMutation(MO.UserSettingsUpdate);
  const models = useModels();
  const model = useSelectedModel()?.id;
  const mediaModel = useModel((state) => state.selectedMediaModel);

  const choice = isLoaded && model ? { isMagic, mediaModel, model } : undefined;
  const [firstChoice, setFirstChoice] = useState<ModelChoice | undefined>(choice);
  if (choice && !firstChoice) setFirstChoice(choice);

  function chooseText(id: string) {
    if (isSettled && !isMagic && id === model) return;
    const chosen = models.find((candidate) => candidate.id === id);
    hapticSelect();
    if (chosen) analytics.track({ name: "select_model", parameters: { is_paid: chosen.paid, model_id: id } });
    setEnabled(false);
    useModel.getState().setPickedModel(id);
    updateSettings({ body: { aiModel: id } });
  }

  function chooseMagic() {
    if (isMagic) return;
    setEnabled(true);
    hapticEngage();
    celebrateMagic();
  }

  function chooseMedia(chosen: MediaModel) {
    hapticSelect();
    useModel.getState().toggleMediaModel(chosen);
  }

  return {
    isMagic,
    isLoaded,
    model,
    mediaModel,
    hasChanged: choice !== undefined && firstChoice !== undefined && !isSameChoice(firstChoice, choice),
    chooseText,
    chooseMagic,
    chooseMedia,
  };
}
