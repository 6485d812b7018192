import type * as device from "./page-event";

/** A browser takes most of a second until a page rests, and sends no event then. */
export const PAGE_EVENT: typeof device.PAGE_EVENT = "onScroll";
