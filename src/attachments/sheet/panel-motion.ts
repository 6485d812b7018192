import { useSharedValue, withSpring, withTiming, type SharedValue } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

import { EASE_OUT_QUAD, type SpringPreset } from "@/design/theme/motion";

import { DURATION } from "../panel-sizes";

/** Where the panel stands, each from 0 to 1. */
export type PanelPose = {
  /** From a circle on the plus button to the whole panel. */
  open: number;
  /** How far the composer's plus has slid out of its button. */
  plusOut: number;
  /** From the menu to the large face. */
  morph: number;
  menuOpacity: number;
  gridOpacity: number;
};

export type PanelValues = { [Name in keyof PanelPose]: SharedValue<number> };

/** Moves the panel. Whoever decides on the moves needs to know nothing of how they are drawn. */
export type PanelMotion = {
  jump: (pose: Partial<PanelPose>) => void;
  /** Tells when `open` has come to rest, unless another move cuts in. */
  glide: (pose: Partial<PanelPose>, spring: SpringPreset, onRest?: () => void) => void;
};

const CROSSFADE = { duration: DURATION.crossfade, easing: EASE_OUT_QUAD };

const isFade = (name: string) => name === "menuOpacity" || name === "gridOpacity";

const entriesOf = (pose: Partial<PanelPose>) => Object.entries(pose) as [keyof PanelPose, number][];

export function usePanelMotion(): { values: PanelValues; motion: PanelMotion } {
  const values: PanelValues = {
    open: useSharedValue(0),
    plusOut: useSharedValue(0),
    morph: useSharedValue(0),
    menuOpacity: useSharedValue(1),
    gridOpacity: useSharedValue(0),
  };

  function jump(pose: Partial<PanelPose>) {
    for (const [name, target] of entriesOf(pose)) values[name].set(target);
  }

  function glide(pose: Partial<PanelPose>, spring: SpringPreset, onRest?: () => void) {
    for (const [name, target] of entriesOf(pose)) {
      if (isFade(name)) values[name].set(withTiming(target, CROSSFADE));
      else if (name !== "open" || !onRest) values[name].set(withSpring(target, spring));
      else {
        const rest = (isFinished?: boolean) => {
          "worklet";
          if (isFinished) scheduleOnRN(onRest);
        };
        values.open.set(withSpring(target, spring, rest));
      }
    }
  }
  return { values, motion: { jump, glide } };
}
