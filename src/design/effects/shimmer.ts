import { useEffect } from "react";
import {
  cancelAnimation,
  makeMutable,
  useDerivedValue,
  withRepeat,
  withTiming,
  type DerivedValue,
  type SharedValue,
} from "react-native-reanimated";

import { EASE_IN_OUT } from "../theme/motion";
import { useReducedMotion } from "../theme/reduced-motion";

/** The width of the bright band, as a share of the view that it moves across. */
const SHIMMER_SPREAD = 0.45;
const SWEEP_MS = 2500;

/** The progress of all shimmers, from 0 to 1 in each sweep. There is only one, so that they move in step. */
export const shimmerClock: SharedValue<number> = makeMutable(0);
let shimmerCount = 0;

/** Runs the clock while at least one shimmer is mounted. Returns a function that releases it. */
function startShimmerClock(): () => void {
  if (shimmerCount === 0) {
    shimmerClock.set(0);
    shimmerClock.set(withRepeat(withTiming(1, { duration: SWEEP_MS, easing: EASE_IN_OUT }), -1));
  }
  shimmerCount += 1;
  return () => {
    shimmerCount -= 1;
    if (shimmerCount === 0) cancelAnimation(shimmerClock);
  };
}

type ShimmerBand = {
  width: number;
  /** The band's left edge. It moves from outside the view on the left to outside on the right. */
  left: DerivedValue<number>;
};

/** The bright band that moves across a view of this width. Null if the user has asked for reduced motion. */
export function useShimmerBand(sweptWidth: number, narrowest = 48): ShimmerBand | null {
  const isStill = useReducedMotion();
  useEffect(() => (isStill ? undefined : startShimmerClock()), [isStill]);
  const width = Math.max(sweptWidth * SHIMMER_SPREAD, narrowest);
  const left = useDerivedValue(() => -width + shimmerClock.get() * (sweptWidth + width));
  return isStill ? null : { width, left };
}
