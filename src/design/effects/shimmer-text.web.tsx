/*
 * Shimmers text on the web through its CSS background. The width measured on layout goes to
 * useShimmerBand, whose result sets the gradient's size and, through the animated style, its
 * position. When the hook gives null, plain muted text is rendered.
 */
import { useState } from "react";
import type { TextStyle } from "react-native";
import Animated, { useAnimatedStyle } from "react-native-reanimated";

import { cn } from "../text/cn";
import { Text } from "../text/text";
import { useShimmerBand } from "./shimmer";
import type { ShimmerTextProps } from "./shimmer-text";

const AnimatedText = Animated.createAnimatedComponent(Text);

/**
 * The transparent text colour lets the clipped background show in the letters; where the gradient
 * is transparent, the muted background colour of the class remains visible.
 */
const BAND = {
  backgroundImage: "linear-gradient(100deg, transparent, var(--app-foreground), transparent)",
  backgroundRepeat: "no-repeat",
  backgroundClip: "text",
  color: "transparent",
} as TextStyle;

/** Browsers can't mask a view with a text, so the text itself is filled with the moving gradient. */
export function ShimmerText({ className, ...props }: ShimmerTextProps) {
  const [width, setWidth] = useState(0);
  const band = useShimmerBand(width);
  const sweep = useAnimatedStyle(() => ({ backgroundPosition: `${band?.left.get() ?? 0}px 0` }) as TextStyle);
  if (!band) return <Text tone="muted" className={className} {...props} />;
  return (
    <AnimatedText
      className={cn("self-start bg-muted-foreground", className)}
      style={[BAND, { backgroundSize: `${band.width}px 100%` } as TextStyle, sweep]}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      {...props}
    />
  );
}
