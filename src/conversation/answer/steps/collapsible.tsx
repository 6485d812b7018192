import { useEffect, useState, type ReactNode } from "react";
import { View, type LayoutChangeEvent } from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, withDelay, withTiming } from "react-native-reanimated";

import { EASE_COLLAPSE, EASE_OUT_EXPO } from "@/design/theme/motion";
import { useReducedMotion } from "@/design/theme/reduced-motion";

import { useHoldFollow } from "@/conversation/conversation-context";

const FADE_MS = 240;
const GROW_MS = 300;
const SHRINK_MS = 460;

const OVER_THE_BOX = { position: "absolute", top: 0, left: 0, right: 0 } as const;
const GONE = { display: "none" } as const;

/** What is never opened is never built; what is pressed open is built a frame later, after the press has shown. */
function useIsBuilt(isOpen: boolean): boolean {
  const [isBuilt, setBuilt] = useState(isOpen);
  useEffect(() => {
    if (!isOpen || isBuilt) return;
    const frame = requestAnimationFrame(() => setBuilt(true));
    return () => cancelAnimationFrame(frame);
  }, [isOpen, isBuilt]);
  return isBuilt;
}

/** Until it has closed. */
function useIsShown(isOpen: boolean): boolean {
  const [isShown, setShown] = useState(isOpen);
  if (isOpen && !isShown) setShown(true);
  useEffect(() => {
    if (isOpen) return;
    const timer = setTimeout(() => setShown(false), FADE_MS + SHRINK_MS);
    return () => clearTimeout(timer);
  }, [isOpen]);
  return isOpen || isShown;
}

/** Makes room for its content, then shows it; fades it out, then closes up. */
export function Collapsible({ isOpen, children }: { isOpen: boolean; children: ReactNode }) {
  const isStill = useReducedMotion();
  const holdFollow = useHoldFollow();
  const isBuilt = useIsBuilt(isOpen);
  const isShown = useIsShown(isOpen);
  const [wasOpen] = useState(isOpen);
  const [isMeasured, setMeasured] = useState(false);
  const height = useSharedValue(0);
  const reveal = useSharedValue(isOpen ? 1 : 0);
  const fade = useSharedValue(isOpen ? 1 : 0);

  useEffect(() => {
    if (!isMeasured) return;
    const within = (ms: number) => (isStill ? 0 : ms);
    fade.set(withTiming(isOpen ? 1 : 0, { duration: within(FADE_MS), easing: EASE_OUT_EXPO }));
    reveal.set(
      isOpen
        ? withTiming(1, { duration: within(GROW_MS), easing: EASE_OUT_EXPO })
        : withDelay(within(FADE_MS), withTiming(0, { duration: within(SHRINK_MS), easing: EASE_COLLAPSE })),
    );
  }, [isOpen, isMeasured, isStill, fade, reveal]);

  const box = useAnimatedStyle(() => ({ height: height.get() * reveal.get(), opacity: fade.get() }));
  if (!isBuilt) return null;

  function measure({ nativeEvent }: LayoutChangeEvent) {
    // What is gone has no height.
    if (nativeEvent.layout.height === 0) return;
    height.set(nativeEvent.layout.height);
    setMeasured(true);
    holdFollow();
  }

  // A row that comes back with an open step has its full height from the first frame on.
  const isInFlow = wasOpen && !isMeasured;
  return (
    <Animated.View style={[{ overflow: "hidden" }, !isInFlow && box]}>
      <View style={[!isInFlow && OVER_THE_BOX, !isShown && GONE]} onLayout={measure}>
        {children}
      </View>
    </Animated.View>
  );
}
