import type { ViewStyle } from "react-native";

/** Android puts a view within text on top of the baseline. Moves it down by the part that belongs below. */
export const alignToBaseline = (depth: number): ViewStyle => ({ transform: [{ translateY: depth }] });
