import { LinearGradient } from "expo-linear-gradient";
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import Animated, { FadeOut, useAnimatedStyle } from "react-native-reanimated";

import { useShimmerBand } from "@/design/effects/shimmer";
import { useAppColorScheme } from "@/design/theme/appearance";
import { useText } from "@/i18n";

import { useMediaWidth } from "./chat-column";
import { parseAspectRatio, type MediaKind } from "./media-size";

const NARROWEST_BAND = 96;
const BANDS = {
  light: ["rgba(0,0,0,0)", "rgba(0,0,0,0.05)", "rgba(0,0,0,0)"],
  dark: ["rgba(255,255,255,0)", "rgba(255,255,255,0.08)", "rgba(255,255,255,0)"],
} as const;
const LEAVING = FadeOut.duration(200);

/** Covers its parent while the content loads, and fades out when it is removed. */
export function MediaShimmer() {
  const [width, setWidth] = useState(0);
  const colors = BANDS[useAppColorScheme()];
  const band = useShimmerBand(width, NARROWEST_BAND);
  const sweep = useAnimatedStyle(() => ({ transform: [{ translateX: band?.left.get() ?? 0 }] }));
  return (
    <Animated.View
      exiting={LEAVING}
      style={StyleSheet.absoluteFill}
      className="overflow-hidden bg-muted"
      pointerEvents="none"
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
    >
      {band && (
        <Animated.View style={[{ position: "absolute", top: 0, bottom: 0, width: band.width }, sweep]}>
          <LinearGradient style={{ flex: 1 }} colors={colors} start={{ x: 0, y: 0 }} end={{ x: 1, y: 0 }} />
        </Animated.View>
      )}
    </Animated.View>
  );
}

const LOOKS = {
  image: { aspect: 1, margin: 8, label: "chat.generatingImage" },
  video: { aspect: 16 / 9, margin: 4, label: "chat.generatingVideo" },
} as const;

export type MediaSkeletonProps = {
  kind: MediaKind;
  /** Such as "16:9". */
  aspectRatio?: string;
};

/** Shown in an answer while a picture or video is being made. */
export function MediaSkeleton({ kind, aspectRatio }: MediaSkeletonProps) {
  const t = useText();
  const { aspect: usual, margin, label } = LOOKS[kind];
  const aspect = parseAspectRatio(aspectRatio) ?? usual;
  const width = useMediaWidth(aspect, kind);
  return (
    <View
      accessible
      role="progressbar"
      aria-label={t(label)}
      className="overflow-hidden rounded-2xl"
      style={{ width, height: width / aspect, marginVertical: margin }}
    >
      <MediaShimmer />
    </View>
  );
}
