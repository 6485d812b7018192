import type { ComponentProps } from "react";
import { StyleSheet, View, type ViewProps } from "react-native";
import Animated from "react-native-reanimated";

export type GlassProps = ViewProps & {
  radius?: number;
  /** If false, the surface is transparent. */
  active?: boolean;
};

/** The tinted surface of small controls that float over a photo. */
export function Glass({ radius = 0, active = true, style, children, ...props }: GlassProps) {
  const shape = { borderRadius: radius };
  return (
    <View style={[shape, style]} {...props}>
      {active && <View pointerEvents="none" className="absolute inset-0 bg-black/30" style={shape} />}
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

/** The surface of a large panel that changes its shape. */
export function PanelMaterial({ style, fade }: PanelMaterialProps) {
  return (
    <Animated.View
      pointerEvents="none"
      className="border-border bg-panel"
      style={[{ borderWidth: StyleSheet.hairlineWidth }, style, fade]}
    />
  );
}
