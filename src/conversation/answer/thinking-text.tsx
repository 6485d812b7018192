import { makeMutable, useAnimatedReaction } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

import { shimmerClock } from "@/design/effects/shimmer";
import { ShimmerText, type ShimmerTextProps } from "@/design/effects/shimmer-text";
import { hapticThinkingPulse } from "@/utils/haptics";

import { pulsesBetween } from "./thinking-pulses";

const playPulses = (levels: number[]): void => levels.forEach(hapticThinkingPulse);

/** The shimmer's time up to which pulses were played. Shared, so that two texts on screen don't play them twice. */
const playedUpTo = makeMutable(0);

/** Says what the assistant is doing. The text shimmers, with haptic pulses in the same rhythm. */
export function ThinkingText(props: ShimmerTextProps) {
  useAnimatedReaction(
    () => shimmerClock.get(),
    (now, before) => {
      const levels = before === null ? [] : pulsesBetween(playedUpTo.get(), now);
      playedUpTo.set(now);
      if (levels.length > 0) scheduleOnRN(playPulses, levels);
    },
  );
  return <ShimmerText {...props} />;
}
