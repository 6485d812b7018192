import { InteractionManager } from "react-native";

import type * as device from "./report-scroll";

/**
 * The time for one step, in milliseconds. Without it, a list draws its next rows only when the browser has nothing else
 * to do, and stays blank as long as a wheel turns.
 */
InteractionManager.setDeadline(16);

/**
 * When a hidden screen is shown again, its list believes that it is scrolled to the top, and leaves the visible rows
 * blank. A scroll event makes it read the real position.
 */
export const reportScroll: typeof device.reportScroll = ({ nativeEvent }) => {
  const { target } = nativeEvent as typeof nativeEvent & { target: HTMLElement };
  target.dispatchEvent(new Event("scroll"));
};
