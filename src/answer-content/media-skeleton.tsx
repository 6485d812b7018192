/*
 * Holds the place of a picture or video that is being made, and provides the shimmer that covers
 * it. MediaSkeleton works out the box from the kind and the aspect, then fills it with
 * MediaShimmer, a muted cover with a moving band inside while isLoading is true. When that turns
 * false, the band is removed at once, and the cover fades to transparent but stays mounted.
 */
import { LinearGradient } from "expo-linear-gradient";
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import Animated, { useAnimatedStyle, withTiming } from "react-native-reanimated";

import { useShimmerBand } from "@/design/effects/shimmer";
import { useAppColorScheme } from "@/design/theme/appearance";
import { useText } from "@/i18n";

import { useMediaWidth } from "./chat-column";
import { parseAspectRatio, type MediaKind } from "./media-size";

const NARROWEST_BAND = 96;
/**
 * Clear at both ends, so the band has no visible edge.
 */
const BANDS = {
  light: ["rgba(0,0,0,0)", "rgba(0,0,0,0.05)", "rgba(0,0,0,0)"],
  dark: ["rgba(255,255,255,0)", "rgba(255,255,255,0.08)", "rgba(255,255,255,0)"],
} as const;
const FADE_MS = 200;

/** Covers its parent while the content loads, then fades out. */
export function MediaShimmer({ isLoading }: { isLoading: boolean }) {
  // In browsers, an exit animation would take place where the view was first, even if the answer has moved since.
  const fade = useAnimatedStyle(() => ({ opacity: withTiming(isLoading ? 1 : 0, { duration: FADE_MS }) }));
  return (
    <Animated.View style={[StyleSheet.absoluteFill, fade]} className="bg-muted" pointerEvents="none">
      {isLoading && <SweepingBand />}
    </Animated.View>
  );
}

function SweepingBand() {
  const [width, setWidth] = useState(0);
  const colors = BANDS[useAppColorScheme()];
  // The band can be missing; then nothing is drawn and the sweep rests at 0. Both hooks still run
  // on each render, as React requires.
  const band = useShimmerBand(width, NARROWEST_BAND);
  const sweep = useAnimatedStyle(() => ({ transform: [{ translateX: band?.left.get() ?? 0 }] }));
  return (
    <View className="size-full overflow-hidden" onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      {band && (
        <Animated.View style={[{ position: "absolute", top: 0, bottom: 0, width: band.width }, sweep]}>
          <LinearGradient style={{ flex: 1 }} colors={colors} start={{ x: 0, y: 0 }} end={{ x: 1, y: 0 }} />
        </Animated.View>
      )}
    </View>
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
  // An aspect that is absent or can't be read, such as "16", falls back to the usual one of its
  // kind: 1 for an image, 16 / 9 for a video.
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
      <MediaShimmer isLoading />
    </View>
  );
}
