/*
 * Ties a panel store to React and to the events that must close it. The panel object is created on
 * mount with the motion and device functions, and its state is returned together with the animated
 * values and its own functions. Losing focus, the drawer opening and unmounting all reach the
 * panel through effects.
 */
import { useFocusEffect } from "expo-router";
import { useCallback, useEffect, useState } from "react";
import { Keyboard } from "react-native";
import { KeyboardController, KeyboardEvents } from "react-native-keyboard-controller";
import { useStore } from "zustand";

import { useDrawer } from "@/design/panels/drawer-state";
import { useBackPress } from "@/platform/interaction/back-press";
import { useIgnoreEarlyTaps } from "@/platform/interaction/accidental-taps";

import { askForCamera, willAskForCamera } from "../camera/camera-access";
import { usePanelMotion, type PanelValues } from "./panel-motion";
import { createPanel, type PanelState } from "./panel-state";

export type MenuAction = "camera" | "photos" | "files" | "model";
/** These lead out of the panel. */
export type LeaveAction = Exclude<MenuAction, "camera">;

export type Panel = {
  /** A function, since it is called when the panel may have changed since the last render. */
  isOpen: () => boolean;
  onPlusPress: () => void;
  dismiss: () => void;
  backToMenu: () => void;
  onMenuAction: (action: MenuAction) => void;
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

/** The panel's state, and the functions that change it. */
export function usePanel(onLeaveFor: (action: LeaveAction) => void): Panel {
  const { values, motion } = usePanelMotion();
  // The initializer keeps one panel for all renders, so the motion of later renders is not passed
  // to it.
  const [panel] = useState(() => createPanel(motion, DEVICE));
  const state = useStore(panel.store);
  const { isOpen, onPlusPress, dismiss, backToMenu, collapseForLeave, resetAfterLeave } = panel;

  // Closes when the drawer or another screen opens. Otherwise the panel would take their back button.
  const isDrawerOpen = useDrawer((drawer) => drawer.isOpen);
  // The inner function is the cleanup, so the panel is left on blur, not on focus. Without
  // useCallback each render would give a new effect, and its cleanup would close the panel.
  useFocusEffect(useCallback(() => () => void panel.leave(), [panel]));
  useEffect(() => {
    if (isDrawerOpen) panel.leave();
  }, [isDrawerOpen, panel]);
  useEffect(() => panel.stop, [panel]);
  useEffect(() => {
    const subscription = KeyboardEvents.addListener("keyboardWillHide", panel.onKeyboardHide);
    return () => subscription.remove();
  }, [panel]);
  // A closing panel already counts as closed here, whatever its mode still says.
  useIgnoreEarlyTaps(state.closing ? "closed" : state.mode);
  // Back goes one step at a time: from the menu it closes the panel, from another open mode it
  // returns to the menu.
  useBackPress(state.mode !== "closed", state.mode === "menu" ? dismiss : backToMenu);

  function onMenuAction(action: MenuAction) {
    // The camera opens inside the panel. The other actions run only if leave() returns a truthy
    // value.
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
