import type { ViewStyle } from "react-native";

/** Moves a view within text down by the part that belongs below the baseline. The line's height grows with it. */
export const alignToBaseline = (depth: number) => ({ verticalAlign: -depth, maxWidth: "100%" }) as unknown as ViewStyle;
