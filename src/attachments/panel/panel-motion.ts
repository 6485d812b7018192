/*
 * Holds the panel's pose as one shared value per field and moves it for the state logic, at once
 * with `setPose` or animated with `animatePose`. Both touch just the fields they are given.
 */
import { useSharedValue, withSpring, withTiming, type SharedValue } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

import { EASE_OUT_QUAD, type SpringPreset } from "@/design/theme/motion";

import { CROSSFADE_MS, type PanelMotion, type PanelPose } from "./panel-state";

export type PanelValues = { [Name in keyof PanelPose]: SharedValue<number> };

/**
 * The state logic unmounts the camera after the same `CROSSFADE_MS`, so a longer fade would be cut
 * off.
 */
const CROSSFADE = { duration: CROSSFADE_MS, easing: EASE_OUT_QUAD };

const isFade = (name: string) => name === "menuOpacity" || name === "cameraOpacity";

const entriesOf = (pose: Partial<PanelPose>) => Object.entries(pose) as [keyof PanelPose, number][];

export function usePanelMotion(): { values: PanelValues; motion: PanelMotion } {
  const values: PanelValues = {
    open: useSharedValue(0),
    plusOut: useSharedValue(0),
    morph: useSharedValue(0),
    menuOpacity: useSharedValue(1),
    cameraOpacity: useSharedValue(0),
  };

  function setPose(pose: Partial<PanelPose>) {
    for (const [name, target] of entriesOf(pose)) values[name].set(target);
  }

  function animatePose(pose: Partial<PanelPose>, spring: SpringPreset, onRest?: () => void) {
    for (const [name, target] of entriesOf(pose)) {
      if (isFade(name)) values[name].set(withTiming(target, CROSSFADE));
      else if (name !== "open" || !onRest) values[name].set(withSpring(target, spring));
      else {
        const rest = (isFinished?: boolean) => {
          "worklet";
          // `isFinished` is false when another animation has replaced this one, so reopening
          // doesn't report a finished close. The worklet runs on the UI thread, hence the hop
          // back.
          if (isFinished) scheduleOnRN(onRest);
        };
        values.open.set(withSpring(target, spring, rest));
      }
    }
  }
  return { values, motion: { setPose, animatePose } };
}
