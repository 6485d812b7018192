import Animated, { type CSSAnimationProperties } from "react-native-reanimated";

import { BUSY_SIGN } from "@/platform/interaction/spoken-state";

import { cn } from "../text/cn";

/** Turns without the app thread, and also under reduced motion: a ring at rest would say that nothing happens. */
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
      {...BUSY_SIGN}
      className={cn("size-6 rounded-full border-2 border-border border-t-foreground", className)}
      style={TURNING}
    />
  );
}
