import type * as device from "./focus-scroll";

/** A browser does so by itself, and the list would hand these to its elements. */
export const FOCUS_SCROLL: typeof device.FOCUS_SCROLL = {};
