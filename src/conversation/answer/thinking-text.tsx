import { makeMutable, useAnimatedReaction } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

import { shimmerClock } from "@/design/effects/shimmer";
import { ShimmerText, type ShimmerTextProps } from "@/design/effects/shimmer-text";
import { hapticThinkingPulse } from "@/utils/haptics";

import { pulsesBetween } from "./thinking-pulses";

const playPulses = (levels: number[]): void => levels.forEach(hapticThinkingPulse);

/** Up to where in the sweep the pulses were played, by whichever text came first. */
const playedUpTo = makeMutable(0);

/** What the assistant is busy with: it shimmers, and each sweep can be felt. */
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
