import type * as device from "./focus-scroll";

/** Browsers behave like this anyway, and the list would pass unknown props on to its element. */
export const FOCUS_SCROLL: typeof device.FOCUS_SCROLL = {};
