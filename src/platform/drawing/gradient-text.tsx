import MaskedView from "@react-native-masked-view/masked-view";
import { LinearGradient } from "expo-linear-gradient";
import { StyleSheet, Text, type TextStyle, View } from "react-native";
import Animated, { type SharedValue, useAnimatedStyle } from "react-native-reanimated";

export type GradientTextProps = {
  children: string;
  style: TextStyle;
  /** From the left to the right. */
  colors: readonly [string, string];
  /** A plain colour drawn over the gradient, for animations. */
  cover: { color: string; opacity: SharedValue<number> };
};

/** One line of text filled with a gradient. */
export function GradientText({ children, style, colors, cover }: GradientTextProps) {
  const coverStyle = useAnimatedStyle(() => ({ opacity: cover.opacity.get() }));
  const text = (
    <Text style={style} numberOfLines={1}>
      {children}
    </Text>
  );
  return (
    <MaskedView maskElement={text}>
      <View className="opacity-0">{text}</View>
      <LinearGradient
        style={StyleSheet.absoluteFill}
        colors={[...colors]}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 0 }}
      />
      <Animated.View style={[StyleSheet.absoluteFill, { backgroundColor: cover.color }, coverStyle]} />
    </MaskedView>
  );
}
