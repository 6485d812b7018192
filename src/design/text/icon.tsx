/*
 * Draws a glyph whose size and colour come from class names. Uniwind resolves the classes to a
 * style, from which `Glyph` reads the plain props that an icon component takes.
 */
import type { ComponentType } from "react";
import { StyleSheet, type ColorValue, type StyleProp, type TextStyle } from "react-native";
import { withUniwind } from "uniwind";

/** An icon of Lucide, or a component with the same props. */
export type IconGlyph = ComponentType<{
  size?: number | string;
  color?: ColorValue;
  fill?: ColorValue;
  strokeWidth?: number | string;
}>;

export type IconProps = {
  icon: IconGlyph;
  /** Sizes and colours the glyph: "size-4 text-muted-foreground". */
  className?: string;
  style?: StyleProp<TextStyle>;
  strokeWidth?: number;
  filled?: boolean;
};

const DEFAULT_SIZE = 24;

/**
 * Width wins over height, and anything but a number is passed over: a width of "100%" with a
 * height of 20 gives 20.
 */
function sizeOf({ width, height }: TextStyle): number {
  if (typeof width === "number") return width;
  return typeof height === "number" ? height : DEFAULT_SIZE;
}

function Glyph({ icon: Drawn, style, strokeWidth, filled }: IconProps) {
  const flat = StyleSheet.flatten(style) ?? {};
  const color = flat.color ?? "currentColor";
  // A filled icon takes one colour for outline and inside.
  return <Drawn size={sizeOf(flat)} color={color} fill={filled ? color : "none"} strokeWidth={strokeWidth} />;
}

export const Icon = withUniwind(Glyph);
