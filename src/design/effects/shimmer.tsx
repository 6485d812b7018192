/*
 * Chooses between still and moving text by the reduced-motion setting; the moving text keeps the
 * shared clock running and plays its pulses, while SweptText draws the band from that clock.
 */
import { useEffect } from "react";

import { Text } from "../text/text";
import { useReducedMotion } from "../theme/reduced-motion";
import { rideShimmerClock, useShimmerPulses } from "./shimmer-clock";
import { SweptText, type SweptTextProps } from "./swept-text";

export { rideShimmerClock, SHIMMER_SPREAD, shimmerClock } from "./shimmer-clock";

export type ShimmerTextProps = SweptTextProps;

/** Muted text that shimmers while something is on its way. */
export function ShimmerText(props: ShimmerTextProps) {
  return useReducedMotion() ? <Text tone="muted" {...props} /> : <MovingText {...props} />;
}

/**
 * A component of its own, so that under reduced motion neither the clock nor the haptics start.
 */
function MovingText(props: ShimmerTextProps) {
  useEffect(rideShimmerClock, []);
  useShimmerPulses();
  return <SweptText {...props} />;
}
