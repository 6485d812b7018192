import { Image } from "expo-image";
import { StyleSheet } from "react-native";
import Animated, { useAnimatedStyle, type SharedValue } from "react-native-reanimated";

import { COMPOSER } from "@/chat/composer/composer-sizes";
import { mix } from "@/design/theme/motion";

import { COLORS, PANEL_RADIUS } from "../panel-sizes";
import type { Flight } from "./use-attachment-flights";

type Course = {
  /** They are on their way, no longer over the panel. */
  isAloft: boolean;
  onShown: () => void;
  /** The right edge of the panel, which no photo passes. */
  sheetRight: number;
  attach: SharedValue<number>;
  slotOrigin: SharedValue<{ x: number; y: number }>;
};

/** The photos in the air. */
export function AttachmentFlight({ flights, ...course }: Course & { flights: readonly Flight[] }) {
  return flights.map((flight) => <FlyingPhoto key={flight.photo.id} flight={flight} {...course} />);
}

function FlyingPhoto({ flight, sheetRight, attach, slotOrigin, isAloft, onShown }: Course & { flight: Flight }) {
  const { photo, slot, from, fromRadius = PANEL_RADIUS } = flight;
  const { thumbSize, thumbGap, thumbRadius } = COMPOSER;
  // The slot rises while the strip opens, so it is looked up anew for each frame.
  const frame = useAnimatedStyle(() => {
    const progress = attach.get();
    const slotX = slotOrigin.get().x + slot * (thumbSize + thumbGap);
    return {
      left: mix(progress, from.x, Math.min(slotX, sheetRight - thumbSize)),
      top: mix(progress, from.y, slotOrigin.get().y),
      width: mix(progress, from.w, thumbSize),
      height: mix(progress, from.h, thumbSize),
      borderRadius: mix(progress, fromRadius, thumbRadius),
    };
  });
  return (
    <Animated.View
      className="absolute overflow-hidden"
      style={[isAloft && { backgroundColor: COLORS.photoFill }, frame]}
      pointerEvents="none"
    >
      <Image
        source={photo.id}
        style={StyleSheet.absoluteFill}
        contentFit="cover"
        cachePolicy="memory-disk"
        priority="high"
        onDisplay={onShown}
        accessible={false}
        aria-hidden
      />
    </Animated.View>
  );
}
