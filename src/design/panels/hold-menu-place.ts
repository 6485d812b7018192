import type { EdgeInsets } from "react-native-safe-area-context";

/** Without large text. */
export const ROW_HEIGHT = 52;
/** Above the first row and below the last. */
export const PADDING = 12;
/** As many as the longest menu has that isn't a list of folders. */
const ROWS_IN_SIGHT = 7;
const MARGIN = 12;
/** Leaves the pressed place in sight. */
const DROP = 8;

type HoldMenuSpace = {
  /** The press point, in window coordinates. */
  anchor: { x: number; y: number };
  rowCount: number;
  rowHeight: number;
  width: number;
  window: { width: number; height: number };
  insets: EdgeInsets;
};

/** Hangs the menu under the finger and keeps it inside the window; what doesn't fit is reached by scrolling. */
export function placeHoldMenu({ anchor, rowCount, rowHeight, width: wanted, window, insets }: HoldMenuSpace) {
  const top = insets.top + MARGIN;
  const left = insets.left + MARGIN;
  const bottom = window.height - insets.bottom - MARGIN;
  const right = window.width - insets.right - MARGIN;

  const width = Math.min(wanted, right - left);
  const fullHeight = rowCount * rowHeight + 2 * PADDING;
  const height = Math.min(fullHeight, ROWS_IN_SIGHT * rowHeight + 2 * PADDING, bottom - top);
  return {
    width,
    left: Math.max(left, Math.min(anchor.x - width / 2, right - width)),
    top: Math.max(top, Math.min(anchor.y + DROP, bottom - height)),
    height,
    scrolls: height < fullHeight,
  };
}
