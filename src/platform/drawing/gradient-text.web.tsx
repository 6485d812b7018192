/*
 * Draws the text twice in the same place: a gradient cut to the shape of the letters, and over it
 * a copy in the cover's plain colour. At a cover opacity of 0 only the gradient shows, at 1 only
 * the plain colour.
 */
import { StyleSheet, Text, type TextStyle, View } from "react-native";
import Animated, { useAnimatedStyle } from "react-native-reanimated";

import type { GradientTextProps } from "./gradient-text";

export function GradientText({ children, style, colors, cover }: GradientTextProps) {
  const coverStyle = useAnimatedStyle(() => ({ opacity: cover.opacity.get() }));
  // The letters must be transparent, because the gradient lies behind them.
  const fill = {
    backgroundImage: `linear-gradient(to right, ${colors[0]}, ${colors[1]})`,
    backgroundClip: "text",
    color: "transparent",
  } as TextStyle;
  return (
    <View>
      <Text style={[style, fill]} numberOfLines={1}>
        {children}
      </Text>
      <Animated.Text
        style={[style, StyleSheet.absoluteFill, { color: cover.color }, coverStyle]}
        numberOfLines={1}
        aria-hidden
      >
        {children}
      </Animated.Text>
    </View>
  );
}
