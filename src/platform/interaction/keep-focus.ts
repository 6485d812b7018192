import type { ViewProps } from "react-native";

/** Props of a view whose buttons don't take the focus from a text field, so that the keyboard stays open. */
export const keepFocus: ViewProps = {};
