import { useEffect, useState, type ReactNode } from "react";
import { View, type LayoutChangeEvent } from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, withDelay, withTiming } from "react-native-reanimated";

import { EASE_COLLAPSE, EASE_OUT_EXPO } from "@/design/theme/motion";
import { useReducedMotion } from "@/design/theme/reduced-motion";

const FADE_MS = 240;
const GROW_MS = 300;
const SHRINK_MS = 460;

const OUT_OF_FLOW = { position: "absolute", top: 0, left: 0, right: 0 } as const;
const HIDDEN = { display: "none" } as const;

/** Renders the content only once it is opened, and one frame later, so that the press is visible at once. */
function useIsRendered(isOpen: boolean): boolean {
  const [isRendered, setRendered] = useState(isOpen);
  useEffect(() => {
    if (!isOpen || isRendered) return;
    const frame = requestAnimationFrame(() => setRendered(true));
    return () => cancelAnimationFrame(frame);
  }, [isOpen, isRendered]);
  return isRendered;
}

/** True until the closing animation is over. */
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

/** Opens and closes with an animation of its height. */
export function Collapsible({ isOpen, children }: { isOpen: boolean; children: ReactNode }) {
  const isStill = useReducedMotion();
  const isRendered = useIsRendered(isOpen);
  const isShown = useIsShown(isOpen);
  const [wasOpen] = useState(isOpen);
  const [isMeasured, setMeasured] = useState(false);
  const height = useSharedValue(0);
  const reveal = useSharedValue(isOpen ? 1 : 0);
  const fade = useSharedValue(isOpen ? 1 : 0);

  useEffect(() => {
    if (!isMeasured) return;
    const durationOf = (ms: number) => (isStill ? 0 : ms);
    fade.set(withTiming(isOpen ? 1 : 0, { duration: durationOf(FADE_MS), easing: EASE_OUT_EXPO }));
    reveal.set(
      isOpen
        ? withTiming(1, { duration: durationOf(GROW_MS), easing: EASE_OUT_EXPO })
        : withDelay(durationOf(FADE_MS), withTiming(0, { duration: durationOf(SHRINK_MS), easing: EASE_COLLAPSE })),
    );
  }, [isOpen, isMeasured, isStill, fade, reveal]);

  const box = useAnimatedStyle(() => ({ height: height.get() * reveal.get(), opacity: fade.get() }));
  if (!isRendered) return null;

  function measure({ nativeEvent }: LayoutChangeEvent) {
    // Hidden content has no height.
    if (nativeEvent.layout.height === 0) return;
    height.set(nativeEvent.layout.height);
    setMeasured(true);
  }

  // Open from the start, as in a row that is scrolled back into view, it has its full height in the first frame.
  const isInFlow = wasOpen && !isMeasured;
  return (
    <Animated.View style={[{ overflow: "hidden" }, !isInFlow && box]}>
      <View style={[!isInFlow && OUT_OF_FLOW, !isShown && HIDDEN]} onLayout={measure}>
        {children}
      </View>
    </Animated.View>
  );
}
