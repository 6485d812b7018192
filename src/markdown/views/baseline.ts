import type { ViewStyle } from "react-native";

/** A view within text stands on the line's base, so what reaches below the line is moved down. */
export const alignToBaseline = (depth: number): ViewStyle => ({ transform: [{ translateY: depth }] });
