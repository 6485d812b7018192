/*
 * Fades the children with a CSS mask, built as one gradient string from the same stops as on a
 * phone.
 */
import { View, type ViewStyle } from "react-native";

import type { GradientMaskProps } from "./mask";

export function GradientMask({ direction, stops, style, children }: GradientMaskProps) {
  // An offset of 0.25 with opacity 0.5 becomes "rgb(0 0 0 / 0.5) 25%".
  const colors = stops.map(({ offset, opacity }) => `rgb(0 0 0 / ${opacity}) ${offset * 100}%`);
  const maskImage = `linear-gradient(to ${direction === "vertical" ? "bottom" : "right"}, ${colors.join(", ")})`;
  return <View style={[style, { maskImage } as ViewStyle]}>{children}</View>;
}
