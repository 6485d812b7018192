/*
 * Shows one picture that can be zoomed, moved and dragged away. Gestures write to the shared
 * values scale, x and y, which the animated style reads, so the picture follows the fingers
 * without a render. When a pinch ends or a double tap lands, moveTo animates to a resting place
 * and reports to React through zoom; isZoomed then swaps the closing drag for free movement. The
 * limits come from fit, which starts from an expected aspect and is corrected once the picture has
 * loaded.
 */
import { Image } from "expo-image";
import ImageOff from "lucide-react-native/icons/image-off";
import { useEffect, useEffectEvent, useState } from "react";
import { View } from "react-native";
import { Gesture, GestureDetector } from "react-native-gesture-handler";
import Animated, { useAnimatedStyle, useSharedValue, withTiming, type SharedValue } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

import { localPreviewFor } from "@/chat/staged/local-previews";
import { Spinner } from "@/design/controls/spinner";
import { Icon } from "@/design/text/icon";
import { useText } from "@/i18n";
import { useAcceptsTaps } from "@/platform/interaction/accidental-taps";
import { useLoadAttempt } from "@/utils/use-load-attempt";

import { expectedAspect, imageSource, type ChatImage } from "./chat-image";
import {
  clampOffset,
  dismissProgress,
  DOUBLE_TAP_SCALE,
  doubleTapOffset,
  fitSize,
  isDismissed,
  pinchedScale,
} from "./zoom";

/** For all moves that don't follow the fingers. */
const TIMING = { duration: 220 };
/** A finger that has gone so far up or down drags the picture; sideways it turns the page. */
const DRAG_THRESHOLD = 12;
/**
 * Also how long a single tap waits before it counts, since Gesture.Exclusive gives the double tap
 * the first chance.
 */
const BETWEEN_TAPS_MS = 250;

const FILL = { width: "100%", height: "100%" } as const;
/** Android decodes a picture at the size of its view. Twice that size at half the scale keeps a zoomed one sharp. */
const SHARP_FILL = { width: "200%", height: "200%", transform: [{ scale: 0.5 }], transformOrigin: "top left" } as const;

export type ZoomableImageProps = {
  image: ChatImage;
  /** Of the window. */
  width: number;
  height: number;
  /** How far the viewer is dragged away, 0 to 1. */
  dismiss: SharedValue<number>;
  onClose: () => void;
  onToggleChrome: () => void;
  onZoomChange: (isZoomed: boolean) => void;
};

/** One page of the viewer. A pinch or double tap zooms the picture; a drag up or down closes the viewer. */
export function ZoomableImage({
  image,
  width,
  height,
  dismiss,
  onClose,
  onToggleChrome,
  onZoomChange,
}: ZoomableImageProps) {
  const t = useText();
  const [aspect, setAspect] = useState(() => expectedAspect(image));
  const [status, setStatus] = useState<"loading" | "loaded" | "failed">("loading");
  const { attempt, settle } = useLoadAttempt();
  const [isZoomed, setZoomed] = useState(false);
  const scale = useSharedValue(1);
  const scaleBefore = useSharedValue(1);
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  const window = { width, height };
  // The size at a scale of 1. The worklets below capture it, so a new aspect or window reaches
  // them with the next render.
  const fit = fitSize(aspect, window);

  function zoom(next: boolean) {
    setZoomed(next);
    onZoomChange(next);
  }

  // Expects an offset that is already within the edges. Zoomed means a target above 1, and React
  // is told as the animation starts, not when it ends.
  const moveTo = (nextScale: number, offset: { x: number; y: number }) => {
    "worklet";
    scale.set(withTiming(nextScale, TIMING));
    x.set(withTiming(offset.x, TIMING));
    y.set(withTiming(offset.y, TIMING));
    scheduleOnRN(zoom, nextScale > 1);
  };

  // Reads the newest scale and offset when the window changes size, for example on rotation,
  // though the effect lists just width and height. An unzoomed picture rests at the centre and
  // needs no move.
  const keepInWindow = useEffectEvent(() => {
    if (isZoomed) moveTo(scale.get(), clampOffset({ x: x.get(), y: y.get() }, scale.get(), fit, window));
  });
  useEffect(() => keepInWindow(), [width, height]);

  const pinch = Gesture.Pinch()
    // Activated at once: otherwise the pager takes two fingers that move apart sideways for a swipe.
    .onTouchesDown(({ numberOfTouches }, gesture) => {
      if (numberOfTouches > 1) gesture.activate();
    })
    .onStart(() => scaleBefore.set(scale.get()))
    .onUpdate((event) => scale.set(pinchedScale(scaleBefore.get(), event.scale)))
    .onEnd(() => {
      // A pinch can end below 1, say at 0.9, and then the picture returns to its fitted size at
      // the centre. Otherwise the offset is clamped again: with picture and window both 400 wide,
      // 300 is allowed at 2.5 but just 100 at 1.5.
      const now = scale.get();
      if (now <= 1) moveTo(1, { x: 0, y: 0 });
      else moveTo(now, clampOffset({ x: x.get(), y: y.get() }, now, fit, window));
    });

  const move = Gesture.Pan()
    .minDistance(1)
    .averageTouches(true)
    .onChange(({ changeX, changeY }) => {
      // Adds the change to an offset that was itself clamped, so a finger that went past the edge
      // moves the picture again as soon as it turns back.
      const offset = clampOffset({ x: x.get() + changeX, y: y.get() + changeY }, scale.get(), fit, window);
      x.set(offset.x);
      y.set(offset.y);
    });

  const drag = Gesture.Pan()
    .maxPointers(1)
    .activeOffsetY([-DRAG_THRESHOLD, DRAG_THRESHOLD])
    .failOffsetX([-DRAG_THRESHOLD, DRAG_THRESHOLD])
    .onUpdate(({ translationY }) => {
      y.set(translationY);
      dismiss.set(dismissProgress(translationY));
    })
    .onEnd(({ translationY, velocityY }, isComplete) => {
      // A cancelled drag goes back, however far it went. On closing, y and dismiss stay where they
      // are, so the picture doesn't jump back first.
      if (isComplete && isDismissed(translationY, velocityY)) return scheduleOnRN(onClose);
      y.set(withTiming(0, TIMING));
      dismiss.set(withTiming(0, TIMING));
    });

  const acceptsTaps = useAcceptsTaps();
  const doubleTap = Gesture.Tap()
    .enabled(acceptsTaps)
    .numberOfTaps(2)
    .maxDelay(BETWEEN_TAPS_MS)
    .onEnd((tapped) => {
      // The tap counts from the corner of the window-sized view in the detector, as
      // doubleTapOffset expects, not from the picture.
      if (scale.get() > 1) moveTo(1, { x: 0, y: 0 });
      else moveTo(DOUBLE_TAP_SCALE, doubleTapOffset(tapped, fit, window));
    });
  const tap = Gesture.Tap()
    .enabled(acceptsTaps)
    .maxDistance(DRAG_THRESHOLD)
    .onEnd(() => scheduleOnRN(onToggleChrome));

  // Translation comes before scale, so x and y are window points that the scale doesn't multiply.
  const style = useAnimatedStyle(() => ({
    transform: [{ translateX: x.get() }, { translateY: y.get() }, { scale: scale.get() }],
  }));

  return (
    <GestureDetector
      gesture={Gesture.Simultaneous(pinch, isZoomed ? move : drag, Gesture.Exclusive(doubleTap, tap))}
      touchAction={isZoomed ? "none" : "pan-x"}
    >
      <View className="items-center justify-center overflow-hidden" style={window}>
        <Animated.View
          accessible
          role="img"
          aria-label={image.fileName ?? t("chat.imageViewer.image")}
          style={[fit, style]}
        >
          <Image
            key={attempt}
            source={imageSource(image)}
            placeholder={localPreviewFor(image.id)?.uri}
            placeholderContentFit="contain"
            contentFit="contain"
            draggable={false}
            accessible={false}
            aria-hidden
            style={isZoomed ? SHARP_FILL : FILL}
            onLoad={({ source }) => {
              // A size of 0 would give an aspect of 0, NaN or Infinity, so the expected one stays.
              if (source.width && source.height) setAspect(source.width / source.height);
              setStatus("loaded");
            }}
            onError={() => {
              setStatus("failed");
              settle("missing");
            }}
          />
        </Animated.View>
        {status !== "loaded" && (
          <View className="absolute inset-0 items-center justify-center" pointerEvents="none">
            {status === "failed" ? (
              <Icon icon={ImageOff} className="size-10 text-white/60" strokeWidth={1.5} />
            ) : (
              <Spinner className="size-8 border-white/30 border-t-white" />
            )}
          </View>
        )}
      </View>
    </GestureDetector>
  );
}
