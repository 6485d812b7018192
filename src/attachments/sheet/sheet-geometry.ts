import { useState } from "react";
import { useWindowDimensions } from "react-native";
import { useKeyboardHandler, useReanimatedKeyboardAnimation } from "react-native-keyboard-controller";
import { useDerivedValue, type SharedValue } from "react-native-reanimated";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { scheduleOnRN } from "react-native-worklets";

import { useChatColumn } from "@/answer-content/chat-column";
import { COMPOSER, COMPOSER_STRIP_HEIGHT } from "@/chat/composer/composer-sizes";
import { GUTTER, sheetTopForGrid } from "../panel-sizes";

import type { ComposerMetrics } from "./composer-metrics";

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
