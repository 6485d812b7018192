import type { ViewStyle } from "react-native";

/** Gradients as CSS writes them, the first on top. */
export const backgroundImage = (layers: string): ViewStyle => ({ experimental_backgroundImage: layers });
