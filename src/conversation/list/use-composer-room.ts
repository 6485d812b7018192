import { useRef, useState } from "react";
import type { LayoutChangeEvent } from "react-native";
import { useAnimatedReaction, useDerivedValue, useSharedValue, type SharedValue } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

import { COMPOSER_STRIP_HEIGHT } from "@/chat/composer/composer-sizes";

import { FIRST_COMPOSER_HEIGHT } from "./geometry";

export type ComposerRoom = {
  /** How far the strip of staged photos is open, from 0 to 1. Whoever stages photos writes it. */
  composerStrip: SharedValue<number>;
  /** The composer with its strip, frame by frame. */
  floatingHeight: SharedValue<number>;
  /** What the list leaves free at its end. It takes the strip's whole height as soon as the strip moves. */
  listInset: number;
  onPromptInputLayout: (event: LayoutChangeEvent) => void;
};

/** `onGrow` is told when the composer takes more of the list. */
export function useComposerRoom(onGrow: () => void): ComposerRoom {
  const [height, setHeight] = useState(FIRST_COMPOSER_HEIGHT);
  const [isStripShown, setStripShown] = useState(false);
  /** With the strip, as it was laid out last. */
  const wholeHeight = useRef(FIRST_COMPOSER_HEIGHT);
  const settledHeight = useSharedValue(FIRST_COMPOSER_HEIGHT);
  const composerStrip = useSharedValue(0);
  const floatingHeight = useDerivedValue(
    () => settledHeight.get() + Math.max(0, composerStrip.get()) * COMPOSER_STRIP_HEIGHT,
  );

  function showStrip(isShown: boolean) {
    setStripShown(isShown);
    if (isShown) onGrow();
  }

  useAnimatedReaction(
    () => composerStrip.get() > 0,
    (isShown, before) => {
      if (before !== null && isShown !== before) scheduleOnRN(showStrip, isShown);
    },
  );

  function takeHeight() {
    const strip = composerStrip.get();
    // While the strip slides, every frame brings another height.
    if (strip !== 0 && strip !== 1) return;
    const next = wholeHeight.current - strip * COMPOSER_STRIP_HEIGHT;
    settledHeight.set(next);
    setHeight(next);
    if (next > height) onGrow();
  }

  // The composer may have its last height before the strip has quite come to rest.
  useAnimatedReaction(
    () => composerStrip.get() === 0 || composerStrip.get() === 1,
    (isAtRest, wasAtRest) => {
      if (isAtRest && wasAtRest === false) scheduleOnRN(takeHeight);
    },
  );

  function onPromptInputLayout({ nativeEvent }: LayoutChangeEvent) {
    wholeHeight.current = nativeEvent.layout.height;
    takeHeight();
  }

  const listInset = height + (isStripShown ? COMPOSER_STRIP_HEIGHT : 0);
  return { composerStrip, floatingHeight, listInset, onPromptInputLayout };
}
