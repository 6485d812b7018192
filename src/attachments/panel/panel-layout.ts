import { useEffect, useEffectEvent, useRef, useState } from "react";
import { useWindowDimensions, type View, type ViewStyle } from "react-native";
import { useKeyboardHandler, useReanimatedKeyboardAnimation } from "react-native-keyboard-controller";
import { useDerivedValue, type SharedValue } from "react-native-reanimated";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { scheduleOnRN } from "react-native-worklets";

import { useChatColumn } from "@/answer-content/chat-column";
import { COMPOSER, COMPOSER_ROW_HEIGHT, COMPOSER_STRIP_HEIGHT, HEADER_HEIGHT } from "@/design/theme/chat-sizes";

/** Between the panel and the edges of the chat column. */
const GUTTER = 12;
export const PANEL_RADIUS = 30;

export const MENU = {
  width: 280,
  itemHeight: 66,
  paddingVertical: 12,
  iconWell: 42,
  iconSize: 22,
  iconInset: 24,
  labelGap: 18,
} as const;

const MENU_ITEMS = 4;
export const MENU_HEIGHT = MENU.itemHeight * MENU_ITEMS + MENU.paddingVertical * 2;
/** How far below the plus button's centre the menu's centre lies. */
const MENU_DROP = 7;

/** The header's button at the left, with the space around it. */
const HEADER_BUTTON_WIDTH = 72;

/** The share of the window that the camera takes above the panel's lowest point. */
const CAMERA_SHARE = 0.58;

/** Keeps the menu and the camera at the panel's top left corner while the panel changes its size. */
export const PANEL_CONTENT: ViewStyle = { position: "absolute", left: 0, top: 0, transformOrigin: "top left" };

/** Where the composer's plus button and strip are. Heights count up from the lower edge of its outermost view. */
type ComposerMetrics = {
  plusX: number;
  /** Up to the plus button's centre. */
  plusUp: number;
  /** The left edge of the strip's first photo. */
  slotX: number;
  /** Up to the strip's lower edge. */
  stripBottomUp: number;
};

/** Used until the composer has been measured. */
const USUAL_METRICS: ComposerMetrics = {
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
  const [metrics, setMetrics] = useState(USUAL_METRICS);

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
export type PanelLayout = {
  left: number;
  /** In a low window the menu reaches up to the header, and then lies beside its button. */
  menuLeft: SharedValue<number>;
  /** From the window's lower edge up to the panel's lowest place. */
  bottomInset: number;
  /** The lowest place that the panel may reach. */
  bottom: SharedValue<number>;
  plusCenter: SharedValue<Point>;
  menuTop: SharedValue<number>;
  cameraTop: SharedValue<number>;
  cameraWidth: number;
  cameraHeight: number;
  /** The top left corner of the strip's first photo. */
  slotOrigin: SharedValue<Point>;
};

/** `opening` tells how far the composer's strip of photos is open, from 0 to 1. */
export function usePanelLayout(metrics: ComposerMetrics, opening: SharedValue<number>): PanelLayout {
  const { height } = useWindowDimensions();
  const column = useChatColumn();
  const safe = useSafeAreaInsets();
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

  const bottomOver = (keyboardHeight: number) => {
    "worklet";
    return height - Math.max(safe.bottom - keyboardHeight, 0) - GUTTER;
  };
  const cameraTopOver = (bottom: number) => {
    "worklet";
    return Math.max(bottom - height * CAMERA_SHARE, safe.top + GUTTER);
  };
  const settledBottom = bottomOver(settledKeyboard);

  const composerBottom = useDerivedValue(() => height - Math.max(Math.abs(keyboard.get()), safe.bottom));
  const bottom = useDerivedValue(() => bottomOver(Math.abs(keyboard.get())));
  const plusCenter = useDerivedValue(() => ({ x: metrics.plusX, y: composerBottom.get() - metrics.plusUp }));
  const menuTop = useDerivedValue(() =>
    Math.min(plusCenter.get().y + MENU_DROP - MENU_HEIGHT / 2, bottom.get() - MENU_HEIGHT),
  );
  const left = column.left + GUTTER;
  return {
    left,
    menuLeft: useDerivedValue(() =>
      menuTop.get() < safe.top + HEADER_HEIGHT ? Math.max(left, safe.left + HEADER_BUTTON_WIDTH) : left,
    ),
    bottomInset: height - settledBottom,
    bottom,
    plusCenter,
    menuTop,
    cameraTop: useDerivedValue(() => cameraTopOver(bottom.get())),
    cameraWidth: column.width - 2 * GUTTER,
    cameraHeight: settledBottom - cameraTopOver(settledBottom),
    slotOrigin: useDerivedValue(() => ({
      x: metrics.slotX,
      y: composerBottom.get() - metrics.stripBottomUp - opening.get() * COMPOSER_STRIP_HEIGHT + COMPOSER.stripPadding,
    })),
  };
}
