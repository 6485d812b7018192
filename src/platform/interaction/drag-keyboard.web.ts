import { Keyboard } from "react-native";

import type * as device from "./drag-keyboard";

/**
 * In a browser "on-drag" takes the focus from the field whenever the list scrolls, even by itself when what is typed
 * makes it shorter.
 */
export const CLOSE_KEYBOARD_ON_DRAG: typeof device.CLOSE_KEYBOARD_ON_DRAG = {
  onTouchMove: Keyboard.dismiss,
  keyboardShouldPersistTaps: "handled",
};
