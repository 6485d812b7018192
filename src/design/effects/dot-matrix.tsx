import { View } from "react-native";
import Animated, { type CSSAnimationProperties } from "react-native-reanimated";

import { useReducedMotion } from "../theme/reduced-motion";
import { FIELD_DOTS, LIT_DOTS, MATRIX_SIZE, type Dot } from "./dot-matrix-layout";

const FIELD_RADIUS = 2.4;
const LIT_RADIUS = 3.1;
const FIELD_OPACITY = 0.07;
const RESTING_OPACITY = 0.45;
const LOOP_MS = 1800;

const FLASH = {
  "0%": { opacity: 0.05 },
  "30%": { opacity: 0.05 },
  "40%": { opacity: 1 },
  "55%": { opacity: 0.1 },
  "100%": { opacity: 0.05 },
};

/** A negative delay starts a dot in the middle of its cycle. */
const flashing = (phase: number) =>
  ({
    animationName: FLASH,
    animationDuration: LOOP_MS,
    animationDelay: -phase * LOOP_MS,
    animationIterationCount: "infinite",
    animationTimingFunction: "linear",
  }) satisfies CSSAnimationProperties;

export type DotMatrixProps = { size?: number; tint: string };

/** Dots that light up one after another while an answer is awaited. */
export function DotMatrix({ size = 18, tint }: DotMatrixProps) {
  const isStill = useReducedMotion();
  const scale = size / MATRIX_SIZE;
  const circle = ({ x, y }: Dot, radius: number) =>
    ({
      position: "absolute",
      left: (x - radius) * scale,
      top: (y - radius) * scale,
      width: 2 * radius * scale,
      height: 2 * radius * scale,
      borderRadius: radius * scale,
      backgroundColor: tint,
    }) as const;

  return (
    <View style={{ width: size, height: size }} aria-hidden>
      {FIELD_DOTS.map((dot, index) => (
        <View key={index} style={[circle(dot, FIELD_RADIUS), { opacity: FIELD_OPACITY }]} />
      ))}
      {LIT_DOTS.map((dot, index) => (
        <Animated.View
          key={index}
          style={[circle(dot, LIT_RADIUS), isStill ? { opacity: RESTING_OPACITY } : flashing(dot.phase)]}
        />
      ))}
    </View>
  );
}
