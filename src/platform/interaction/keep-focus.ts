import type { ViewProps } from "react-native";

/** For a view whose buttons leave the focus, and with it the keyboard, where it is. So they do on a phone anyway. */
export const keepFocus: ViewProps = {};
