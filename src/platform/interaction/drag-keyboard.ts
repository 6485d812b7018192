import type { ScrollViewProps } from "react-native";

/** Props of a list below a text field: dragging it closes the keyboard, and its rows can be tapped while that is open. */
export const CLOSE_KEYBOARD_ON_DRAG: ScrollViewProps = {
  keyboardDismissMode: "on-drag",
  keyboardShouldPersistTaps: "handled",
};
