/*
 * Joins the hooks for measuring, panel, layout, flight and camera, and shares their results
 * through one context. The hooks run in the order in which they need each other: metrics and the
 * strip's opening feed the layout, the panel feeds the flight, and the panel's open state and
 * `flight.begin` feed the camera. Pickers and the model screen are reached through `leaveFor`,
 * which the panel gets as a callback.
 */
import { useRouter } from "expo-router";
import { createContext, useContext, type ReactNode, type RefObject } from "react";
import { Keyboard, type View } from "react-native";
import type { SharedValue } from "react-native-reanimated";

import { analytics } from "@/utils/analytics";

import { useCamera, type Camera } from "./camera/use-camera";
import { useFlight, useStripOpening, type Flight } from "./camera/use-flight";
import { useComposerMetrics, usePanelLayout, type PanelLayout } from "./panel/panel-layout";
import { usePanel, type LeaveAction, type Panel } from "./panel/use-panel";
import { usePickers } from "./picking/use-pickers";

/** What the composer and its attachment panel share. */
type AttachmentPanelContext = {
  /** The composer's outermost view, its plus and its strip of photos: the panel measures them. */
  wrapper: RefObject<View | null>;
  plus: RefObject<View | null>;
  strip: RefObject<View | null>;
  onPlusPress: () => void;
  panel: Panel;
  layout: PanelLayout;
  camera: Camera;
  flight: Flight;
  /** How far the strip is open, from 0 to 1. */
  opening: SharedValue<number>;
};

/** Lets the keyboard close before a picker opens. */
const KEYBOARD_GONE_MS = 160;

const Context = createContext<AttachmentPanelContext | null>(null);

export function AttachmentPanelProvider({ children }: { children: ReactNode }) {
  const router = useRouter();
  const { openFiles, openPhotos } = usePickers();
  // `composer` is what remains: the refs `plus`, `strip` and `wrapper`, which go into the context
  // unchanged.
  const { metrics, remeasure, ...composer } = useComposerMetrics();

  function openModelPicker() {
    analytics.track({ name: "open_model_selection_menu" });
    router.navigate("/model-picker");
  }

  function leaveFor(action: LeaveAction) {
    Keyboard.dismiss();
    // The object is a lookup: `photos` yields `openPhotos`, which then runs 160 ms after the
    // keyboard was told to close.
    setTimeout({ files: openFiles, photos: openPhotos, model: openModelPicker }[action], KEYBOARD_GONE_MS);
  }

  const panel = usePanel(leaveFor);
  const opening = useStripOpening();
  const layout = usePanelLayout(metrics, opening);
  const flight = useFlight(panel);
  const camera = useCamera(panel.isOpen, flight.begin);

  function onPlusPress() {
    // Not awaited, so the press is handled at once with the metrics at hand. If the new ones
    // differ, the layout follows with the next render.
    void remeasure();
    panel.onPlusPress();
  }

  return <Context value={{ ...composer, onPlusPress, panel, layout, camera, flight, opening }}>{children}</Context>;
}

export function useAttachmentPanel(): AttachmentPanelContext {
  const shared = useContext(Context);
  if (!shared) throw new Error("useAttachmentPanel must be used inside an <AttachmentPanelProvider />");
  return shared;
}
