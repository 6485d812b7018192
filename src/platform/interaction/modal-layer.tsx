import { useEffect, useEffectEvent, type ReactNode } from "react";
import { Modal, StyleSheet } from "react-native";
import { GestureHandlerRootView } from "react-native-gesture-handler";

import { useSettling } from "./hurried-taps";

export type ModalLayerProps = {
  /** What a screen reader calls it. */
  label?: string;
  role?: "dialog" | "alertdialog";
  /** On its way out: from here on it takes no touches, so that a double tap acts once. */
  isLeaving?: boolean;
  /** Asked for by the back gesture or Escape; the caller takes the layer away. */
  onClose: () => void;
  /** From here on it can take the focus. */
  onShow?: () => void;
  children: ReactNode;
};

/** A new window can call up the keyboard only once the system has given it the focus. */
const WINDOW_FOCUS_MS = 100;

const openLayers = new Set<() => void>();

/** Whether a layer lies over the screens. A keyboard that opens meanwhile is not for them. */
export const isLayerOpen = (): boolean => openLayers.size > 0;

/** Asks every open layer to close, the topmost first. */
export const closeLayers = (): void => [...openLayers].reverse().forEach((close) => close());

/** A clear layer over everything, for as long as it is drawn: nothing beneath it can be reached meanwhile. */
export function ModalLayer({ isLeaving = false, onClose, onShow, children }: ModalLayerProps) {
  useSettling();
  const close = useEffectEvent(onClose);
  useEffect(() => {
    const closeThis = () => close();
    openLayers.add(closeThis);
    return () => void openLayers.delete(closeThis);
  }, []);
  return (
    <Modal
      transparent
      animationType="none"
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={onClose}
      onShow={() => onShow && setTimeout(onShow, WINDOW_FOCUS_MS)}
    >
      <GestureHandlerRootView style={StyleSheet.absoluteFill} pointerEvents={isLeaving ? "none" : "auto"}>
        {children}
      </GestureHandlerRootView>
    </Modal>
  );
}
