/*
 * Draws a ring whose arc covers the finished share of an upload, over a fainter full circle. One
 * shared value holds the filled share and another the rotation in degrees. An effect animates both
 * when the progress changes, and the animated style and props read them, so the frames between
 * need no React render.
 */
import { useEffect } from "react";
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedProps,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from "react-native-reanimated";
import Svg, { Circle } from "react-native-svg";

import { EASE_OUT_QUAD } from "@/design/theme/motion";

const AnimatedCircle = Animated.createAnimatedComponent(Circle);

/** The length of the arc that rotates while the progress is unknown. */
const UNKNOWN_FILL = 0.28;
const TURN_MS = 900;
const FILL_MS = 220;

export type UploadRingProps = {
  color: string;
  /** From 0 to 1; null while it is unknown. */
  progress: number | null;
  size: number;
  strokeWidth: number;
};

/** Shows the progress of an upload. */
export function UploadRing({ color, progress, size, strokeWidth }: UploadRingProps) {
  const fill = useSharedValue(progress ?? UNKNOWN_FILL);
  const spin = useSharedValue(0);
  const radius = (size - strokeWidth) / 2;
  const length = 2 * Math.PI * radius;

  useEffect(() => {
    const angle = spin.get();
    if (progress === null) {
      fill.set(withTiming(UNKNOWN_FILL, { duration: FILL_MS }));
      // The turn begins at the current angle, so the arc doesn't jump. Each repeat goes back to
      // that angle, which looks the same as 360 degrees further on.
      spin.set(withRepeat(withTiming(angle + 360, { duration: TURN_MS, easing: Easing.linear }), -1));
      return () => cancelAnimation(spin);
    }
    const settled = { duration: FILL_MS, easing: EASE_OUT_QUAD };
    // Completes the turn forwards: from 500 degrees, ceil(500 / 360) * 360 gives 720. An angle of
    // 0 stays 0.
    spin.set(withTiming(Math.ceil(angle / 360) * 360, settled));
    fill.set(withTiming(Math.min(1, Math.max(0, progress)), settled));
  }, [progress, fill, spin]);

  // An SVG circle begins at three o'clock; 90 degrees less puts the start of the arc at the top.
  const turned = useAnimatedStyle(() => ({ transform: [{ rotate: `${spin.get() - 90}deg` }] }));
  // The single dash is as long as the circumference, so the offset is the part left empty: at a
  // fill of 0.25, three quarters of it.
  const filled = useAnimatedProps(() => ({ strokeDashoffset: length * (1 - fill.get()) }));
  const circle = { cx: size / 2, cy: size / 2, r: radius, fill: "none", stroke: color, strokeWidth };
  return (
    <Animated.View style={[{ width: size, height: size }, turned]}>
      <Svg width={size} height={size}>
        <Circle {...circle} strokeOpacity={0.3} />
        <AnimatedCircle
          {...circle}
          strokeLinecap="round"
          strokeDasharray={`${length} ${length}`}
          animatedProps={filled}
        />
      </Svg>
    </Animated.View>
  );
}
