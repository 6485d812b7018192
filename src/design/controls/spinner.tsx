import Animated, { type CSSAnimationProperties } from "react-native-reanimated";

import { BUSY_INDICATOR } from "@/platform/interaction/accessibility-props";

import { cn } from "../text/cn";

/**
 * A CSS animation, because it goes on while JavaScript is busy. It ignores the reduce-motion setting: a ring that
 * stands still would look as if nothing happened.
 */
const TURNING = {
  animationName: [
    { from: { transform: [{ rotate: "0deg" }] }, to: { transform: [{ rotate: "360deg" }] } },
    { from: { opacity: 0 }, to: { opacity: 1 } },
  ],
  animationDuration: [900, 300],
  animationIterationCount: ["infinite", 1],
  animationTimingFunction: ["linear", "ease-out"],
} satisfies CSSAnimationProperties;

export function Spinner({ className }: { className?: string }) {
  return (
    <Animated.View
      {...BUSY_INDICATOR}
      className={cn("size-6 rounded-full border-2 border-border border-t-foreground", className)}
      style={TURNING}
    />
  );
}
