import { useRouter } from "expo-router";
import { createContext, useContext, type ReactNode, type RefObject } from "react";
import { Keyboard, type View } from "react-native";

import { analytics } from "@/utils/analytics";

import { useAttachmentPicker } from "./picking/use-attachment-picker";
import { AttachmentSheet } from "./sheet/attachment-sheet";
import { useComposerMetrics } from "./sheet/sheet-geometry";
import type { LeaveAction } from "./sheet/use-attachment-panel";
import { useAttachmentSheet, type AttachmentSheetState } from "./use-attachment-sheet";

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

/** What the composer and its attachment sheet share. The composer hands over the views that the sheet measures. */
export type ComposerSheetContext = {
  onPlusPress: () => void;
  plus: RefObject<View | null>;
  strip: RefObject<View | null>;
  /** The composer's outermost view. */
  wrapper: RefObject<View | null>;
  sheet: AttachmentSheetState;
};

/** By then the keyboard is out of a picker's way. */
const KEYBOARD_GONE_MS = 160;

const Context = createContext<ComposerSheetContext | null>(null);

export function ComposerSheetProvider({ children }: { children: ReactNode }) {
  const { metrics, plus, strip, wrapper, remeasure } = useComposerMetrics();
  const { openFiles, openPhotos, openModelPicker } = useComposerMenu();

  function leaveFor(action: LeaveAction) {
    Keyboard.dismiss();
    setTimeout({ files: openFiles, photos: openPhotos, model: openModelPicker }[action], KEYBOARD_GONE_MS);
  }
  const sheet = useAttachmentSheet(metrics, leaveFor);

  function onPlusPress() {
    void remeasure();
    sheet.panel.onPlusPress();
  }
  return <Context value={{ onPlusPress, plus, strip, wrapper, sheet }}>{children}</Context>;
}

export function useComposerSheet(): ComposerSheetContext {
  const shared = useContext(Context);
  if (!shared) throw new Error("useComposerSheet must be used inside a <PromptInput />");
  return shared;
}

/** Stands after the composer, so that it lies over it. */
export function ComposerAttachmentSheet() {
  return <AttachmentSheet sheet={useComposerSheet().sheet} />;
}
