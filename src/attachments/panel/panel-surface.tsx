/*
 * Draws one surface that grows out of the plus button and turns from menu into camera. `target`
 * blends the two rectangles by `morph`, and `frame` blends the plus circle into that result by
 * `open`. The two layers keep a fixed layout size and are scaled to the surface's width, while a
 * clipping view cuts off what sticks out. The moves run on shared values without a render;
 * `closing` and `interactive` come from React.
 */
import type { ReactNode } from "react";
import { StyleSheet } from "react-native";
import Animated, { interpolate, useAnimatedStyle, useDerivedValue } from "react-native-reanimated";

import { PanelMaterial } from "@/design/panels/glass";
import { mix } from "@/design/theme/motion";
import { useInert } from "@/platform/interaction/inert";

import { MENU, MENU_HEIGHT, PANEL_CONTENT, PANEL_RADIUS, type PanelLayout } from "./panel-layout";
import type { Panel } from "./use-panel";

/** The circle on the plus button out of which the panel grows. */
const PLUS_CIRCLE = 40;

type PanelSurfaceProps = {
  panel: Panel;
  layout: PanelLayout;
  /** Which of the two can be used. */
  interactive: "none" | "menu" | "camera";
  menu: ReactNode;
  camera: ReactNode;
};

/** The surface that menu and camera share. Its contents are scaled: a new layout for each frame would be slow. */
export function PanelSurface({ panel, layout, interactive, menu, camera }: PanelSurfaceProps) {
  const { open, morph, menuOpacity, cameraOpacity } = panel;
  const { left, menuLeft, bottom, plusCenter, menuTop, cameraTop, cameraWidth, cameraHeight } = layout;
  // The camera's height here follows the keyboard frame by frame, while `cameraHeight`, the size
  // of its layer, changes only once the keyboard has settled.
  const target = useDerivedValue(() => ({
    left: mix(morph.get(), menuLeft.get(), left),
    top: mix(morph.get(), menuTop.get(), cameraTop.get()),
    width: mix(morph.get(), MENU.width, cameraWidth),
    height: mix(morph.get(), MENU_HEIGHT, bottom.get() - cameraTop.get()),
  }));
  // `scale` is still a width, which each layer divides by its own. Fully open as a menu it is 280:
  // the menu gets 280 / 280 = 1, and a camera 350 wide gets 0.8. The opacity is 0.5 when `open` is
  // 0.325.
  const content = useDerivedValue(() => ({
    opacity: interpolate(open.get(), [0.15, 0.5], [0, 1], "clamp"),
    scale: target.get().width * mix(open.get(), 0.97, 1),
  }));

  // With `open` at 0 and the plus centred at (40, 700), the frame is a 40 by 40 square at (20,
  // 680).
  const frame = useAnimatedStyle(() => {
    const { left, top, width, height } = target.get();
    const { x, y } = plusCenter.get();
    return {
      left: mix(open.get(), x - PLUS_CIRCLE / 2, left),
      top: mix(open.get(), y - PLUS_CIRCLE / 2, top),
      width: mix(open.get(), PLUS_CIRCLE, width),
      height: mix(open.get(), PLUS_CIRCLE, height),
    };
  });
  // A spring can overshoot, so `open` is capped at 1 to keep the radius from passing 30. It starts
  // at 20, half the circle's width.
  const corners = useAnimatedStyle(() => ({
    borderRadius: mix(Math.min(open.get(), 1), PLUS_CIRCLE / 2, PANEL_RADIUS),
  }));
  // While it closes, the surface fades as early as its contents. An empty panel would cover the prompt.
  const fadeRange = panel.closing ? [0.15, 0.5] : [0, 0.15];
  // On opening, the surface is opaque at 0.15, just where its contents begin to show.
  const surfaceFade = useAnimatedStyle(() => ({ opacity: interpolate(open.get(), fadeRange, [0, 1], "clamp") }));
  // The product lets either fade hide the layer: the one between menu and camera, or the one of
  // opening and closing.
  const menuLayer = useAnimatedStyle(() => ({
    opacity: menuOpacity.get() * content.get().opacity,
    transform: [{ scale: content.get().scale / MENU.width }],
  }));
  const cameraLayer = useAnimatedStyle(() => ({
    opacity: cameraOpacity.get() * content.get().opacity,
    transform: [{ scale: content.get().scale / cameraWidth }],
  }));

  // The menu is drawn after the camera and lies over it even when transparent, so `interactive`
  // has to settle which of the two can be used.
  return (
    <Animated.View className="absolute" style={frame} pointerEvents="box-none">
      <PanelMaterial style={[StyleSheet.absoluteFill, corners]} fade={surfaceFade} />
      <Animated.View className="overflow-hidden" style={[StyleSheet.absoluteFill, corners]} pointerEvents="box-none">
        <Animated.View
          style={[PANEL_CONTENT, { width: cameraWidth, height: cameraHeight }, cameraLayer]}
          {...useInert(interactive !== "camera")}
        >
          {camera}
        </Animated.View>
        <Animated.View
          style={[PANEL_CONTENT, { width: MENU.width, height: MENU_HEIGHT }, menuLayer]}
          {...useInert(interactive !== "menu")}
        >
          {menu}
        </Animated.View>
      </Animated.View>
    </Animated.View>
  );
}
