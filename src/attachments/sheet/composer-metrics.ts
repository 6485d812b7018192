import { useEffect, useEffectEvent, useRef, useState } from "react";
import type { View } from "react-native";

import { COMPOSER, COMPOSER_ROW_HEIGHT } from "@/chat/composer/composer-sizes";

/** Where the sheet meets the composer. Heights count from the lower edge of the composer's outermost view. */
export type ComposerMetrics = {
  plusX: number;
  /** Up to the plus button's centre. */
  plusUp: number;
  /** The left edge of the strip's first photo. */
  slotX: number;
  /** Up to the strip's lower edge. */
  stripBottomUp: number;
};

/** Holds until the composer has been measured. */
export const EMPTY_COMPOSER_METRICS: ComposerMetrics = {
  plusX: COMPOSER.marginX + COMPOSER.paddingX + COMPOSER.button / 2,
  plusUp: COMPOSER.marginBottom + COMPOSER_ROW_HEIGHT / 2,
  slotX: COMPOSER.marginX + COMPOSER.stripPadding,
  stripBottomUp: COMPOSER.marginBottom + COMPOSER_ROW_HEIGHT,
};

const frameOf = (view: View) =>
  new Promise<{ x: number; y: number; width: number; height: number }>((resolve) =>
    view.measureInWindow((x, y, width, height) => resolve({ x, y, width, height })),
  );

const isSame = (one: ComposerMetrics, other: ComposerMetrics) =>
  one.plusX === other.plusX &&
  one.plusUp === other.plusUp &&
  one.slotX === other.slotX &&
  one.stripBottomUp === other.stripBottomUp;

export function useComposerMetrics() {
  const plus = useRef<View>(null);
  const strip = useRef<View>(null);
  const wrapper = useRef<View>(null);
  const [metrics, setMetrics] = useState(EMPTY_COMPOSER_METRICS);

  async function remeasure() {
    if (!wrapper.current || !plus.current || !strip.current) return;
    const [outer, button, photos] = await Promise.all([
      frameOf(wrapper.current),
      frameOf(plus.current),
      frameOf(strip.current),
    ]);
    const bottom = outer.y + outer.height;
    const measured = {
      plusX: button.x + button.width / 2,
      plusUp: bottom - (button.y + button.height / 2),
      slotX: photos.x + COMPOSER.stripPadding,
      stripBottomUp: bottom - (photos.y + photos.height),
    };
    setMetrics((before) => (isSame(before, measured) ? before : measured));
  }

  const measureOnce = useEffectEvent(remeasure);
  useEffect(() => void measureOnce(), []);

  return { metrics, plus, strip, wrapper, remeasure };
}
