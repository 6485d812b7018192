import type * as device from "./scroll-settled";

/** Without a throttle a browser's scroll view tells the start and the end of each scroll, and nothing in between. */
export const whenScrollSettles: typeof device.whenScrollSettles = (onSettled) => ({
  onScroll: onSettled,
  scrollEventThrottle: 0,
});
