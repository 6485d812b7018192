import { useEffect, useState, type ReactNode } from "react";
import { StyleSheet } from "react-native";
import Animated, { type CSSAnimationProperties } from "react-native-reanimated";

import { CSS_EASE_OUT } from "@/design/theme/motion";
import { useReducedMotion } from "@/design/theme/reduced-motion";

type Pose = { opacity: number; transform?: ({ translateY: number } | { scale: number })[] };

const motion = (from: Pose, to: Pose, duration: number) =>
  ({
    animationName: { from, to },
    animationDuration: duration,
    animationTimingFunction: CSS_EASE_OUT,
    animationFillMode: "both",
  }) satisfies CSSAnimationProperties;

const VISIBLE: Pose = { opacity: 1, transform: [{ translateY: 0 }, { scale: 1 }] };

/** The animations with which layers appear and disappear. */
export const FADES = {
  placeholder: { entrance: undefined, exit: motion({ opacity: 1 }, { opacity: 0 }, 320), exitMs: 320 },
  emptyState: {
    entrance: motion({ opacity: 0, transform: [{ translateY: 10 }, { scale: 0.98 }] }, VISIBLE, 280),
    exit: motion(VISIBLE, { opacity: 0, transform: [{ translateY: -14 }, { scale: 0.97 }] }, 200),
    exitMs: 200,
  },
};

type FadingLayerProps = { isShown: boolean; fade: (typeof FADES)[keyof typeof FADES]; children: ReactNode };

/** A layer over the list that ignores touches. It stays mounted until it has faded out. */
export function FadingLayer({ isShown, fade, children }: FadingLayerProps) {
  const [isPresent, setPresent] = useState(isShown);
  const isStill = useReducedMotion();
  const exitMs = isStill ? 0 : fade.exitMs;
  if (isShown && !isPresent) setPresent(true);

  useEffect(() => {
    if (isShown) return;
    const timer = setTimeout(() => setPresent(false), exitMs);
    return () => clearTimeout(timer);
  }, [isShown, exitMs]);

  if (!isPresent) return null;
  return (
    <Animated.View
      pointerEvents="none"
      aria-hidden={!isShown}
      style={[StyleSheet.absoluteFill, isStill ? undefined : isShown ? fade.entrance : fade.exit]}
    >
      {children}
    </Animated.View>
  );
}
