import type { ComponentProps } from "react";
import { StyleSheet, View, type ViewProps } from "react-native";
import Animated from "react-native-reanimated";

import { COLORS } from "./panel-constants";
import { usePanelTheme } from "./panel-theme";

export type GlassProps = ViewProps & {
  radius?: number;
  /** Without it the surface is clear. */
  active?: boolean;
  fallbackTint?: string;
};

/** The tinted surface of small floating controls and menus. */
export function Glass({
  radius = 0,
  active = true,
  fallbackTint = COLORS.controlScrim,
  style,
  children,
  ...props
}: GlassProps) {
  const shape = { borderRadius: radius };
  return (
    <View style={[shape, style]} {...props}>
      {active && (
        <View pointerEvents="none" style={[StyleSheet.absoluteFill, shape, { backgroundColor: fallbackTint }]} />
      )}
      {children}
    </View>
  );
}

type AnimatedViewStyle = ComponentProps<typeof Animated.View>["style"];

export type PanelMaterialProps = {
  /** The panel's frame, as it moves. */
  style: AnimatedViewStyle;
  fade?: AnimatedViewStyle;
};

/** The ground of a large panel that changes its shape. */
export function PanelMaterial({ style, fade }: PanelMaterialProps) {
  const theme = usePanelTheme();
  return (
    <Animated.View
      pointerEvents="none"
      className="overflow-hidden"
      style={[{ borderWidth: StyleSheet.hairlineWidth, borderColor: theme.edge }, style, fade]}
    >
      <View style={[StyleSheet.absoluteFill, { backgroundColor: theme.materialFlat }]} />
    </Animated.View>
  );
}
