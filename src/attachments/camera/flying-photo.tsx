import { Image } from "expo-image";
import { StyleSheet } from "react-native";
import Animated, { useAnimatedStyle } from "react-native-reanimated";

import { COMPOSER } from "@/design/theme/chat-sizes";
import { mix } from "@/design/theme/motion";

import { PANEL_RADIUS, type PanelLayout } from "../panel/panel-layout";
import type { Flight } from "./use-flight";

const { thumbSize, thumbGap, thumbRadius } = COMPOSER;

/** The photo that was just taken, between the camera and its place in the composer. */
export function FlyingPhoto({ flight, layout }: { flight: Flight; layout: PanelLayout }) {
  const { photo, slot, progress, takeOff } = flight;
  const { left, cameraTop, cameraWidth, cameraHeight, slotOrigin } = layout;
  // The slot moves up while the strip opens, so its place is read again for each frame.
  const frame = useAnimatedStyle(() => {
    const done = progress.get();
    const slotX = slotOrigin.get().x + slot * (thumbSize + thumbGap);
    return {
      left: mix(done, left, Math.min(slotX, left + cameraWidth - thumbSize)),
      top: mix(done, cameraTop.get(), slotOrigin.get().y),
      width: mix(done, cameraWidth, thumbSize),
      height: mix(done, cameraHeight, thumbSize),
      borderRadius: mix(done, PANEL_RADIUS, thumbRadius),
    };
  });
  return (
    <Animated.View className="absolute overflow-hidden" style={frame} pointerEvents="none">
      <Image
        source={photo?.uri}
        style={StyleSheet.absoluteFill}
        contentFit="cover"
        cachePolicy="memory-disk"
        priority="high"
        onDisplay={takeOff}
        accessible={false}
        aria-hidden
      />
    </Animated.View>
  );
}
