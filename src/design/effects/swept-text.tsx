/*
 * Uses the text as a mask over a muted fill and slides a gradient band across that fill. Layout
 * gives the width, from which bandWidth sizes the band and bandOffset, with the clock's value,
 * places it. Nothing here starts the clock, so the component around it has to ride it, as
 * MovingText does.
 */
import MaskedView from "@react-native-masked-view/masked-view";
import { LinearGradient } from "expo-linear-gradient";
import { useState } from "react";
import { View } from "react-native";
import Animated, { useAnimatedStyle } from "react-native-reanimated";

import { cn } from "../text/cn";
import { Text, type TextProps } from "../text/text";
import { useThemeColor } from "../theme/colors";
import { bandOffset, bandWidth } from "./shimmer-band";
import { shimmerClock } from "./shimmer-clock";

export type SweptTextProps = Pick<TextProps, "variant" | "weight" | "className" | "numberOfLines"> & {
  children: string;
};

/** Muted text under the band of the shimmer clock. */
export function SweptText({ className, ...props }: SweptTextProps) {
  // Zero until the first layout, and no band is rendered before that.
  const [width, setWidth] = useState(0);
  const bright = useThemeColor("foreground");
  // Reading the clock inside the animated style moves the band without a React render for each
  // frame.
  const band = useAnimatedStyle(() => ({ transform: [{ translateX: bandOffset(width, shimmerClock.get()) }] }));
  return (
    <MaskedView maskElement={<Text tone="muted" className={className} {...props} />}>
      <View className="bg-muted-foreground" onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
        <Text aria-hidden className={cn(className, "opacity-0")} {...props} />
        {width > 0 && (
          <Animated.View style={[{ position: "absolute", top: 0, bottom: 0, width: bandWidth(width) }, band]}>
            <LinearGradient
              style={{ flex: 1 }}
              colors={[`${bright}00`, bright, `${bright}00`]}
              start={{ x: 0, y: 0 }}
              end={{ x: 1, y: 0.6 }}
            />
          </Animated.View>
        )}
      </View>
    </MaskedView>
  );
}
