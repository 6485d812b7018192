import type * as device from "./scroll-settled";

/**
 * In a browser there is no `onMomentumScrollEnd`. With a throttle of 0, `onScroll` is called at the start and the end.
 */
export const whenScrollSettles: typeof device.whenScrollSettles = (onSettled) => ({
  onScroll: onSettled,
  scrollEventThrottle: 0,
});
