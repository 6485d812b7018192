/*
 * Draws muted text with a bright band passing over it, by using the text as a mask on a filled
 * view. The view's measured width goes to useShimmerBand, which gives the band's width and its
 * moving left edge, and the animated style turns that edge into a translation. When the hook gives
 * null, for reduced motion, the bare text is returned instead.
 */
import MaskedView from "@react-native-masked-view/masked-view";
import { LinearGradient } from "expo-linear-gradient";
import { useState } from "react";
import { View } from "react-native";
import Animated, { useAnimatedStyle } from "react-native-reanimated";

import { cn } from "../text/cn";
import { Text, type TextProps } from "../text/text";
import { useThemeColor } from "../theme/colors";
import { useShimmerBand } from "./shimmer";

export type ShimmerTextProps = Pick<TextProps, "variant" | "weight" | "className" | "numberOfLines"> & {
  children: string;
};

/** Muted text that shimmers while the user waits for something. */
export function ShimmerText({ className, ...props }: ShimmerTextProps) {
  const [width, setWidth] = useState(0);
  // Has to have the form #rrggbb, because the gradient appends 00 to it for ends of the same
  // colour at zero opacity.
  const bright = useThemeColor("foreground");
  // A width of 200 gives a band 90 wide, whose left edge runs from -90 to 200.
  const band = useShimmerBand(width);
  const sweep = useAnimatedStyle(() => ({ transform: [{ translateX: band?.left.get() ?? 0 }] }));
  const text = <Text tone="muted" className={className} {...props} />;
  if (!band) return text;
  return (
    <MaskedView maskElement={text}>
      <View
        // Screen readers skip the mask and the transparent text below.
        aria-label={props.children}
        className="bg-muted-foreground"
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      >
        <Text aria-hidden className={cn(className, "opacity-0")} {...props} />
        {width > 0 && (
          <Animated.View style={[{ position: "absolute", top: 0, bottom: 0, width: band.width }, sweep]}>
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
