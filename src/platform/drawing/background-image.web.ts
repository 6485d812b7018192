/*
 * Hands the layers unchanged to CSS, under a cast to React Native's style type.
 */
import type { ViewStyle } from "react-native";

export const backgroundImage = (layers: string) => ({ backgroundImage: layers }) as ViewStyle;
