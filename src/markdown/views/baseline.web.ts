import type { ViewStyle } from "react-native";

/** The line grows with what reaches below it. */
export const alignToBaseline = (depth: number) => ({ verticalAlign: -depth, maxWidth: "100%" }) as unknown as ViewStyle;
