import { useRef, useState } from "react";
import type { LayoutChangeEvent } from "react-native";
import { useAnimatedReaction, useDerivedValue, useSharedValue, type SharedValue } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

import { useChatSession } from "@/chat/store/chat-provider";
import { COMPOSER_STRIP_HEIGHT } from "@/design/theme/chat-sizes";

import { FIRST_COMPOSER_HEIGHT } from "./geometry";

export type ComposerHeight = {
  /** How far the strip of staged photos is open, from 0 to 1. The attachment panel sets it. */
  composerStrip: SharedValue<number>;
  /** The height of the composer with its strip, in each frame of its animation. */
  floatingHeight: SharedValue<number>;
  /** The list's padding for the composer. It changes once when the strip starts to open, not in each frame. */
  listInset: number;
  onPromptInputLayout: (event: LayoutChangeEvent) => void;
};

/** Measures the composer. */
export function useComposerHeight(): ComposerHeight {
  const [height, setHeight] = useState(FIRST_COMPOSER_HEIGHT);
  const { staged } = useChatSession();
  const [isStripShown, setStripShown] = useState(() => staged.getState().images.length > 0);
  /** The latest measured height, with the strip. */
  const measuredHeight = useRef(FIRST_COMPOSER_HEIGHT);
  const heightWithoutStrip = useSharedValue(FIRST_COMPOSER_HEIGHT);
  const composerStrip = useSharedValue(isStripShown ? 1 : 0);
  const floatingHeight = useDerivedValue(
    () => heightWithoutStrip.get() + Math.max(0, composerStrip.get()) * COMPOSER_STRIP_HEIGHT,
  );

  useAnimatedReaction(
    () => composerStrip.get() > 0,
    (isShown, before) => {
      if (before !== null && isShown !== before) scheduleOnRN(setStripShown, isShown);
    },
  );

  function updateHeight() {
    const strip = composerStrip.get();
    // While the strip moves, the measured height contains only a part of it.
    if (strip !== 0 && strip !== 1) return;
    const next = measuredHeight.current - strip * COMPOSER_STRIP_HEIGHT;
    heightWithoutStrip.set(next);
    setHeight(next);
  }

  // The last layout may come before the strip's animation is over, and was then ignored.
  useAnimatedReaction(
    () => composerStrip.get() === 0 || composerStrip.get() === 1,
    (isAtRest, wasAtRest) => {
      if (isAtRest && wasAtRest === false) scheduleOnRN(updateHeight);
    },
  );

  function onPromptInputLayout({ nativeEvent }: LayoutChangeEvent) {
    measuredHeight.current = nativeEvent.layout.height;
    updateHeight();
  }

  const listInset = height + (isStripShown ? COMPOSER_STRIP_HEIGHT : 0);
  return { composerStrip, floatingHeight, listInset, onPromptInputLayout };
}
