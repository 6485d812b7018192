import type * as device from "./page-scroll";

/** Tells it all along: a browser takes most of a second until a page rests, and reports it later still. */
export const onPageScroll: typeof device.onPageScroll = (onScroll) => ({ onScroll, scrollEventThrottle: 16 });
