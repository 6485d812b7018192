import type { ViewStyle } from "react-native";

/** The line grows with what reaches below it. */
export const onLine = (drop: number) => ({ verticalAlign: -drop, maxWidth: "100%" }) as unknown as ViewStyle;
