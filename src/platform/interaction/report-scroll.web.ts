import type * as device from "./report-scroll";

/**
 * When a hidden screen is shown again, its list believes that it is scrolled to the top, and leaves the visible rows
 * blank. A scroll event makes it read the real position.
 */
export const reportScroll: typeof device.reportScroll = ({ nativeEvent }) => {
  const { target } = nativeEvent as typeof nativeEvent & { target: HTMLElement };
  target.dispatchEvent(new Event("scroll"));
};
