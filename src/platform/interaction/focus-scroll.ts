import type { ScrollViewProps } from "react-native";

type FocusProps = Pick<ScrollViewProps, "keyboardShouldPersistTaps"> & { scrollsChildToFocus?: boolean };

/**
 * Props of a list that doesn't scroll to a focused text field, and whose rows can be tapped while the keyboard is open.
 */
export const FOCUS_SCROLL: FocusProps = { keyboardShouldPersistTaps: "handled", scrollsChildToFocus: false };
