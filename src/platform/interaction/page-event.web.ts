import type * as device from "./page-event";

/** A browser takes most of a second until a page rests, and there is no event for it. */
export const PAGE_EVENT: typeof device.PAGE_EVENT = "onScroll";
