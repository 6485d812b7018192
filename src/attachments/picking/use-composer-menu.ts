/*
 * Gathers what the composer menu can open: the two pickers are passed through, and the model
 * picker is a route whose opening is tracked first.
 */
import { useRouter } from "expo-router";

import { analytics } from "@/utils/analytics";

import { useAttachmentPicker } from "./use-attachment-picker";

/** What the menu's rows open outside the sheet. */
export function useComposerMenu() {
  const router = useRouter();
  const { openFiles, openPhotos } = useAttachmentPicker();

  function openModelPicker() {
    analytics.track({ name: "open_model_selection_menu" });
    router.navigate("/model-picker");
  }
  return { openFiles, openPhotos, openModelPicker };
}
