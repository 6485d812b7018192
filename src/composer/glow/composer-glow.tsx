import { useEffect, useEffectEvent, useState } from "react";
import { useWindowDimensions, View } from "react-native";
import Animated, {
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from "react-native-reanimated";

import { useChatMessageCount, useChatThreadLoading } from "@/chat/store/chat-provider";
import { useConversationContext } from "@/conversation/conversation-context";
import { mix, EASE_IN_CUBIC, EASE_OUT_CUBIC } from "@/design/theme/motion";
import { useAppColorScheme } from "@/design/theme/appearance";
import { useReducedMotion } from "@/design/theme/reduced-motion";
import { backgroundImage } from "@/platform/drawing/background-image";

import { GREETING_LAST_WORD_MS } from "../chat-greeting";
import { GLOW_LIFT, GLOW_OVERHANG, glowHeight, lobesFor, tailFor } from "./glow-layers";

/** The delay of the first prompt's own light, so that it starts when the glow is gone. */
export const GLOW_HANDOFF_MS = 390;

const BLOOM_MS = 1600;
const EXIT_MS = 260;

/** Factors of the glow's opacity and height. */
const REST = 1 / GLOW_LIFT;
const BLOOM_HEIGHT = 1.2;
const OPEN_SCALE = 0.74;
const EXIT_SCALE = 0.72;
/** How bright the glow is while the keyboard is open, from 0, as at rest, to 1. */
const FOCUS_LIGHT = 0.3;
/** Before it moves up and away, it moves down a little. */
const ANTICIPATE = 20;
const LIFT = 54;

/** A soft light behind the composer of an empty chat. It moves up and fades when the first prompt is sent. */
export function ComposerGlow() {
  const isEmpty = useChatMessageCount() === 0;
  const isLoading = useChatThreadLoading();
  const [isGone, setGone] = useState(!isEmpty || isLoading);
  return isGone ? null : <Glow isLeaving={!isEmpty} onGone={() => setGone(true)} />;
}

function Glow({ isLeaving, onGone }: { isLeaving: boolean; onGone: () => void }) {
  const scheme = useAppColorScheme();
  const window = useWindowDimensions();
  const isStill = useReducedMotion();
  const { keyboardLift, keyboardProgress } = useConversationContext();
  const bloom = useSharedValue(1);
  const leave = useSharedValue(0);
  const gone = useEffectEvent(onGone);

  useEffect(() => {
    const settling = withTiming(0, { duration: BLOOM_MS, easing: EASE_OUT_CUBIC });
    bloom.set(isStill ? 0 : withDelay(GREETING_LAST_WORD_MS, settling));
  }, [bloom, isStill]);
  useEffect(() => {
    if (!isLeaving) return leave.set(0);
    leave.set(withTiming(1, { duration: EXIT_MS, easing: EASE_IN_CUBIC }));
    const timer = setTimeout(gone, isStill ? 0 : EXIT_MS);
    return () => clearTimeout(timer);
  }, [isLeaving, isStill, leave]);

  const light = useAnimatedStyle(() => {
    const open = keyboardProgress.get();
    const brightness = Math.max(bloom.get(), open * FOCUS_LIGHT);
    const scale = mix(open, 1, OPEN_SCALE) * mix(bloom.get(), 1, BLOOM_HEIGHT) * mix(leave.get(), 1, EXIT_SCALE);
    const exit = interpolate(leave.get(), [0, 0.22, 1], [0, ANTICIPATE, -LIFT]);
    return {
      opacity: (1 - leave.get()) * mix(brightness, REST, 1),
      transform: [{ translateY: exit - keyboardLift.get() }, { scaleY: scale }],
    };
  });

  const height = glowHeight(window.height);
  return (
    <View className="pointer-events-none absolute inset-0 overflow-hidden">
      <Animated.View
        className="absolute inset-x-0 web:will-change-transform"
        style={[{ height, bottom: -GLOW_OVERHANG, transformOrigin: "bottom" }, light]}
      >
        <View className="absolute inset-0" style={backgroundImage(lobesFor(scheme, window.width, height))} />
        <View
          className="absolute inset-x-0 top-full"
          style={[{ height: window.height }, backgroundImage(tailFor(scheme, window.width, window.height))]}
        />
      </Animated.View>
    </View>
  );
}
