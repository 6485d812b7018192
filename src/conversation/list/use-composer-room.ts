import { useState } from "react";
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

  function onPromptInputLayout({ nativeEvent }: LayoutChangeEvent) {
    const strip = composerStrip.get();
    // While the strip slides, every frame brings another height.
    if (strip !== 0 && strip !== 1) return;
    const next = nativeEvent.layout.height - strip * COMPOSER_STRIP_HEIGHT;
    settledHeight.set(next);
    setHeight(next);
    if (next > height) onGrow();
  }

  const listInset = height + (isStripShown ? COMPOSER_STRIP_HEIGHT : 0);
  return { composerStrip, floatingHeight, listInset, onPromptInputLayout };
}
