import { useEffect, useEffectEvent, useRef, useState } from "react";
import { useWindowDimensions, type View } from "react-native";
import { useKeyboardHandler, useReanimatedKeyboardAnimation } from "react-native-keyboard-controller";
import { useDerivedValue, type SharedValue } from "react-native-reanimated";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { scheduleOnRN } from "react-native-worklets";

import { useChatColumn } from "@/answer-content/chat-column";
import { COMPOSER, COMPOSER_ROW_HEIGHT, COMPOSER_STRIP_HEIGHT } from "@/chat/composer/composer-sizes";

import { GUTTER, sheetTopForGrid } from "../panel-sizes";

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

type Point = { x: number; y: number };

/** In window coordinates. What is animated follows the keyboard frame by frame. */
export type SheetGeometry = {
  height: number;
  sheetLeft: number;
  /** The large face, where the camera shows. */
  gridWidth: number;
  gridHeight: number;
  /** The lowest place that the sheet may reach, and how far that is above the window's lower edge. */
  sheetBottomLimit: number;
  sheetBottomInset: number;
  bottomLimit: SharedValue<number>;
  gridTop: SharedValue<number>;
  plusCenter: SharedValue<Point>;
  /** The top left corner of the strip's first photo. */
  slotOrigin: SharedValue<Point>;
};

/** `strip` tells how far the composer's strip of photos is open, from 0 to 1. */
export function useSheetGeometry(metrics: ComposerMetrics, strip: SharedValue<number>): SheetGeometry {
  const { height } = useWindowDimensions();
  const column = useChatColumn();
  const { top, bottom } = useSafeAreaInsets();
  const keyboard = useReanimatedKeyboardAnimation().height;
  const [settledKeyboard, setSettledKeyboard] = useState(0);
  useKeyboardHandler(
    {
      onEnd: (event) => {
        "worklet";
        scheduleOnRN(setSettledKeyboard, event.height);
      },
    },
    [],
  );

  const sheetBottomLimit = height - Math.max(bottom - settledKeyboard, 0) - GUTTER;

  const composerBottom = useDerivedValue(() => height - Math.max(Math.abs(keyboard.get()), bottom));
  const bottomLimit = useDerivedValue(() => height - Math.max(bottom - Math.abs(keyboard.get()), 0) - GUTTER);
  return {
    height,
    sheetLeft: column.left + GUTTER,
    gridWidth: column.width - 2 * GUTTER,
    gridHeight: sheetBottomLimit - sheetTopForGrid(sheetBottomLimit, height, top),
    sheetBottomLimit,
    sheetBottomInset: height - sheetBottomLimit,
    bottomLimit,
    gridTop: useDerivedValue(() => sheetTopForGrid(bottomLimit.get(), height, top)),
    plusCenter: useDerivedValue(() => ({ x: metrics.plusX, y: composerBottom.get() - metrics.plusUp })),
    slotOrigin: useDerivedValue(() => ({
      x: metrics.slotX,
      y: composerBottom.get() - metrics.stripBottomUp - strip.get() * COMPOSER_STRIP_HEIGHT + COMPOSER.stripPadding,
    })),
  };
}
