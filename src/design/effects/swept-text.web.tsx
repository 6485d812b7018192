/*
 * Gives text a moving gradient as its background on the web, sized by bandWidth and shifted by
 * bandOffset from the measured width and the shared clock. It only reads the clock, which a
 * component around it has to keep going.
 */
import { useState } from "react";
import type { TextStyle } from "react-native";
import Animated, { useAnimatedStyle } from "react-native-reanimated";

import { cn } from "../text/cn";
import { Text } from "../text/text";
import { bandOffset, bandWidth } from "./shimmer-band";
import { shimmerClock } from "./shimmer-clock";
import type { SweptTextProps } from "./swept-text";

const AnimatedText = Animated.createAnimatedComponent(Text);

/**
 * The part of the style that doesn't depend on the width. The letters are transparent, so they
 * show the clipped background: the gradient, and the class's muted colour around it.
 */
const BAND = {
  backgroundImage: "linear-gradient(100deg, transparent, var(--app-foreground), transparent)",
  backgroundRepeat: "no-repeat",
  backgroundClip: "text",
  color: "transparent",
} as TextStyle;

/** One element, filled with the band: a browser can't cut a view out along a text. */
export function SweptText({ className, ...props }: SweptTextProps) {
  const [width, setWidth] = useState(0);
  const band = useAnimatedStyle(
    () => ({ backgroundPosition: `${bandOffset(width, shimmerClock.get())}px 0` }) as TextStyle,
  );
  return (
    <AnimatedText
      className={cn("self-start bg-muted-foreground", className)}
      style={[BAND, { backgroundSize: `${bandWidth(width)}px 100%` } as TextStyle, band]}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      {...props}
    />
  );
}
