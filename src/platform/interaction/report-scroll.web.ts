import type * as device from "./report-scroll";

/** A list whose screen was hidden takes itself for scrolled to its top, and draws no rows where it stands. */
export const reportScroll: typeof device.reportScroll = ({ nativeEvent }) => {
  const { target } = nativeEvent as typeof nativeEvent & { target: HTMLElement };
  target.dispatchEvent(new Event("scroll"));
};
