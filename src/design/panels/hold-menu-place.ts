import type { EdgeInsets } from "react-native-safe-area-context";

/** At the normal font size. */
export const ROW_HEIGHT = 52;
/** Above the first row and below the last. */
export const PADDING = 12;
/** Only lists of folders are longer, and scroll. */
const MAX_VISIBLE_ROWS = 7;
const MARGIN = 12;
/** Keeps the pressed point visible above the menu. */
const DISTANCE_FROM_FINGER = 8;

type HoldMenuSpace = {
  /** The press point, in window coordinates. */
  anchor: { x: number; y: number };
  rowCount: number;
  rowHeight: number;
  width: number;
  window: { width: number; height: number };
  insets: EdgeInsets;
};

/** Places the menu under the finger and inside the window. It scrolls if it doesn't fit. */
export function placeHoldMenu({ anchor, rowCount, rowHeight, width: wanted, window, insets }: HoldMenuSpace) {
  const top = insets.top + MARGIN;
  const left = insets.left + MARGIN;
  const bottom = window.height - insets.bottom - MARGIN;
  const right = window.width - insets.right - MARGIN;

  const width = Math.min(wanted, right - left);
  const fullHeight = rowCount * rowHeight + 2 * PADDING;
  const height = Math.min(fullHeight, MAX_VISIBLE_ROWS * rowHeight + 2 * PADDING, bottom - top);
  return {
    width,
    left: Math.max(left, Math.min(anchor.x - width / 2, right - width)),
    top: Math.max(top, Math.min(anchor.y + DISTANCE_FROM_FINGER, bottom - height)),
    height,
    scrolls: height < fullHeight,
  };
}
