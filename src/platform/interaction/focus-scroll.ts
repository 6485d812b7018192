import type { ScrollViewProps } from "react-native";

type FocusProps = Pick<ScrollViewProps, "keyboardShouldPersistTaps"> & { scrollsChildToFocus?: boolean };

/** For a list that stays where it is while a field has the focus, and whose rows take the first tap. */
export const FOCUS_SCROLL: FocusProps = { keyboardShouldPersistTaps: "handled", scrollsChildToFocus: false };
