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

/** A shimmer's band, as a share of what it sweeps over. */
const SHIMMER_SPREAD = 0.45;
const SWEEP_MS = 2500;

/** One clock for all shimmers, so that they move in step: from 0 to 1 within a sweep. */
export const shimmerClock: SharedValue<number> = makeMutable(0);
let shimmersInSight = 0;

/** Keeps the clock going until the function that it gives is called. */
function rideShimmerClock(): () => void {
  if (shimmersInSight === 0) {
    shimmerClock.set(0);
    shimmerClock.set(withRepeat(withTiming(1, { duration: SWEEP_MS, easing: EASE_IN_OUT }), -1));
  }
  shimmersInSight += 1;
  return () => {
    shimmersInSight -= 1;
    if (shimmersInSight === 0) cancelAnimation(shimmerClock);
  };
}

type ShimmerBand = {
  width: number;
  /** The band's left edge: just left of what it sweeps over, then just right of it. */
  left: DerivedValue<number>;
};

/** The bright band that sweeps over something this wide; none while the system wants less motion. */
export function useShimmerBand(sweptWidth: number, narrowest = 48): ShimmerBand | null {
  const isStill = useReducedMotion();
  useEffect(() => (isStill ? undefined : rideShimmerClock()), [isStill]);
  const width = Math.max(sweptWidth * SHIMMER_SPREAD, narrowest);
  const left = useDerivedValue(() => -width + shimmerClock.get() * (sweptWidth + width));
  return isStill ? null : { width, left };
}
