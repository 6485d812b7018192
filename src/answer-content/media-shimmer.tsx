/*
 * Draws a muted cover with a faint band sweeping across it. The cover measures its own width and
 * passes it to Band, which turns the shared shimmer clock into a position. With reduced motion the
 * band is left out and the plain cover remains.
 */
import { LinearGradient } from "expo-linear-gradient";
import { useEffect, useState } from "react";
import { StyleSheet } from "react-native";
import Animated, { FadeOut, useAnimatedStyle } from "react-native-reanimated";

import { rideShimmerClock, SHIMMER_SPREAD, shimmerClock } from "@/design/effects/shimmer";
import { useAppColorScheme } from "@/design/theme/appearance";
import { useReducedMotion } from "@/design/theme/reduced-motion";

const NARROWEST_BAND = 96;
const BANDS = {
  light: ["rgba(0,0,0,0)", "rgba(0,0,0,0.05)", "rgba(0,0,0,0)"],
  dark: ["rgba(255,255,255,0)", "rgba(255,255,255,0.08)", "rgba(255,255,255,0)"],
} as const;
const LEAVING = FadeOut.duration(200);

/** Covers its parent while what belongs there is on its way, and fades when taken away. */
export function MediaShimmer() {
  const [width, setWidth] = useState(0);
  const isStill = useReducedMotion();
  return (
    <Animated.View
      exiting={LEAVING}
      style={StyleSheet.absoluteFill}
      className="overflow-hidden bg-muted"
      pointerEvents="none"
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
    >
      {!isStill && <Band boxWidth={width} />}
    </Animated.View>
  );
}

function Band({ boxWidth }: { boxWidth: number }) {
  const colors = BANDS[useAppColorScheme()];
  // Before the first layout boxWidth is 0, and the band is 96 wide.
  const width = Math.max(boxWidth * SHIMMER_SPREAD, NARROWEST_BAND);
  useEffect(rideShimmerClock, []);
  // A band 96 wide in a box of 300 is at -96, out of sight, when the clock reads 0, at 102 when it
  // reads 0.5, and at 300, past the far edge, when it reads 1.
  const sweep = useAnimatedStyle(() => ({
    transform: [{ translateX: -width + shimmerClock.get() * (boxWidth + width) }],
  }));
  return (
    <Animated.View style={[{ position: "absolute", top: 0, bottom: 0, width }, sweep]}>
      <LinearGradient style={{ flex: 1 }} colors={colors} start={{ x: 0, y: 0 }} end={{ x: 1, y: 0 }} />
    </Animated.View>
  );
}
