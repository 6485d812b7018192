import type { ViewStyle } from "react-native";

/** Takes gradients in CSS syntax, the first on top. */
export const backgroundImage = (layers: string): ViewStyle => ({ experimental_backgroundImage: layers });
