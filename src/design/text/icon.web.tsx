import { StyleSheet, View, type ViewStyle } from "react-native";

import { cn } from "./cn";
import type { IconProps } from "./icon";

/** Lets the browser size and colour the glyph: reading the values of its classes costs a layout for each icon. */
export function Icon({ icon: Drawn, className, style, strokeWidth, filled }: IconProps) {
  const { width, height, ...rest } = StyleSheet.flatten(style) ?? {};
  const size = width ?? height;
  return (
    <View
      className={cn("size-6", className)}
      style={[rest as ViewStyle, size !== undefined && { width: size, height: size }]}
      aria-hidden
    >
      <Drawn size="100%" color="currentColor" fill={filled ? "currentColor" : "none"} strokeWidth={strokeWidth} />
    </View>
  );
}
