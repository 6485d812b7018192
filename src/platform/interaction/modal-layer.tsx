import { useEffect, useEffectEvent, type ReactNode } from "react";
import { Modal, StyleSheet } from "react-native";
import { GestureHandlerRootView } from "react-native-gesture-handler";

import { useIgnoreEarlyTaps } from "./accidental-taps";

export type ModalLayerProps = {
  /** For screen readers. */
  label?: string;
  role?: "dialog" | "alertdialog";
  /** It is closing, and ignores touches, so that a double tap acts once. */
  isLeaving?: boolean;
  /** Called by the back gesture or Escape. The caller removes the layer. */
  onClose: () => void;
  /** Called once the layer can take the focus. */
  onShow?: () => void;
  children: ReactNode;
};

/** Time for the system to focus the layer's window. Before that, a text field there can't open the keyboard. */
const WINDOW_FOCUS_MS = 100;

const openLayers = new Set<() => void>();

/** Whether a layer covers the screens. A keyboard that opens then belongs to the layer. */
export const isLayerOpen = (): boolean => openLayers.size > 0;

/** Asks every open layer to close, the topmost first. */
export const closeLayers = (): void => [...openLayers].reverse().forEach((close) => close());

/** A transparent layer over the whole app. While it is shown, nothing beneath it can be touched or focused. */
export function ModalLayer({ isLeaving = false, onClose, onShow, children }: ModalLayerProps) {
  useIgnoreEarlyTaps();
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
