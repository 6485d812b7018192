import { useFocusEffect } from "expo-router";
import { useCallback, useEffect, useState } from "react";
import { Keyboard } from "react-native";
import { KeyboardController } from "react-native-keyboard-controller";
import { useStore } from "zustand";

import { useDrawer } from "@/design/panels/drawer-state";
import { useBackPress } from "@/platform/back-press";

import { askForCamera, willAskForCamera } from "../camera/camera-access";
import { createPanel, type PanelState } from "./attachment-panel-state";
import { usePanelMotion, type PanelValues } from "./panel-motion";

export type AttachmentMenuAction = "camera" | "photos" | "files" | "model";
/** These lead out of the sheet. */
export type LeaveAction = Exclude<AttachmentMenuAction, "camera">;

export type AttachmentPanelState = {
  /** As it is now, not as it was drawn. */
  isOpen: () => boolean;
  onPlusPress: () => void;
  dismiss: () => void;
  backToMenu: () => void;
  onMenuAction: (action: AttachmentMenuAction) => void;
  collapseForLeave: () => void;
  resetAfterLeave: () => void;
} & PanelState &
  PanelValues;

const DEVICE = {
  isKeyboardVisible: KeyboardController.isVisible,
  dismissKeyboard: Keyboard.dismiss,
  willAskForCamera,
  askForCamera,
};

/** The state of the sheet that grows out of the composer's plus. */
export function useAttachmentPanel(onLeaveFor: (action: LeaveAction) => void): AttachmentPanelState {
  const { values, motion } = usePanelMotion();
  const [panel] = useState(() => createPanel(motion, DEVICE));
  const state = useStore(panel.store);
  const { isOpen, onPlusPress, dismiss, backToMenu, collapseForLeave, resetAfterLeave } = panel;

  // Nothing stays open behind the drawer or another screen, whose back button is their own.
  const isDrawerOpen = useDrawer((drawer) => drawer.isOpen);
  useFocusEffect(useCallback(() => () => void panel.leave(), [panel]));
  useEffect(() => {
    if (isDrawerOpen) panel.leave();
  }, [isDrawerOpen, panel]);
  useEffect(() => panel.stop, [panel]);
  useBackPress(state.mode !== "closed", state.mode === "menu" ? dismiss : backToMenu);

  function onMenuAction(action: AttachmentMenuAction) {
    if (action === "camera") void panel.openCamera();
    else if (panel.leave()) onLeaveFor(action);
  }
  return {
    ...state,
    ...values,
    isOpen,
    onPlusPress,
    dismiss,
    backToMenu,
    onMenuAction,
    collapseForLeave,
    resetAfterLeave,
  };
}
