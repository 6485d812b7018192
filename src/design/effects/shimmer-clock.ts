import {
  cancelAnimation,
  makeMutable,
  useAnimatedReaction,
  withRepeat,
  withTiming,
  type SharedValue,
} from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

import { hapticThinkingPulse } from "@/utils/haptics";

import { EASE_IN_OUT } from "../theme/motion";
import { beatsPassed, NO_BEAT } from "./shimmer-pulses";

/** A shimmer's band, as a share of what it sweeps over. */
export const SHIMMER_SPREAD = 0.45;
const SWEEP_MS = 2500;

/** One clock for all shimmers, so that they move in step: from 0 to 1 within a sweep. */
export const shimmerClock: SharedValue<number> = makeMutable(0);
const lastBeat = makeMutable(NO_BEAT);
let riders = 0;

/** Keeps the clock going until the function that it gives is called. */
export function rideShimmerClock(): () => void {
  if (riders === 0) {
    shimmerClock.set(0);
    lastBeat.set(NO_BEAT);
    shimmerClock.set(withRepeat(withTiming(1, { duration: SWEEP_MS, easing: EASE_IN_OUT }), -1));
  }
  riders += 1;
  return () => {
    riders -= 1;
    if (riders === 0) cancelAnimation(shimmerClock);
  };
}

const playPulses = (levels: number[]): void => levels.forEach(hapticThinkingPulse);

/** The haptics that go with a sweep; of several watchers the first to see a beat plays it. */
export function useShimmerPulses(): void {
  useAnimatedReaction(
    () => shimmerClock.get(),
    (now, before) => {
      const passed = beatsPassed(now, before, lastBeat.get());
      lastBeat.set(passed.lastBeat);
      if (passed.levels.length > 0) scheduleOnRN(playPulses, passed.levels);
    },
  );
}
