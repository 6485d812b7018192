import type { GestureResponderEvent, PressableProps } from "react-native";

/** For a pressable that opens a menu when it is held: what else opens that menu. On a phone, nothing. */
export const contextMenu = (_open: (event: GestureResponderEvent) => void): PressableProps => ({});
