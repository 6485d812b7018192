/*
 * Draws the panel that grows out of the plus button and changes between the menu and the grid. Two
 * shared values drive it: open runs from the circle to the full panel, and morph from the menu's
 * frame to the grid's. The target frame follows from morph, and the drawn frame from open and that
 * target. Both contents stay mounted in their fixed sizes, and their layers are scaled and faded
 * to match.
 */
import type { ReactNode } from "react";
import { StyleSheet } from "react-native";
import Animated, { interpolate, useAnimatedStyle, useDerivedValue } from "react-native-reanimated";

import { PanelMaterial } from "@/design/panels/glass";
import { mix } from "@/design/theme/motion";

import { MENU, MENU_HEIGHT, PANEL_CONTENT, PANEL_RADIUS, sheetTopFromPlusCenter } from "../panel-sizes";

import type { PanelValues } from "./panel-motion";
import type { SheetGeometry } from "./sheet-geometry";

/** The circle on the plus button out of which the panel grows. */
const PLUS_CIRCLE = 40;

type Geometry = Pick<
  SheetGeometry,
  "sheetLeft" | "gridWidth" | "gridHeight" | "plusCenter" | "bottomLimit" | "gridTop"
>;

export type AttachmentPanelProps = Omit<PanelValues, "plusOut"> &
  Geometry & {
    isClosing: boolean;
    /** Which of the two takes touches. */
    interactive: "none" | "menu" | "grid";
    menu: ReactNode;
    grid: ReactNode;
  };

/** One surface for the menu and the large face. Their contents are scaled with it, never laid out anew. */
export function AttachmentPanel({
  sheetLeft,
  gridWidth,
  gridHeight,
  plusCenter,
  bottomLimit,
  gridTop,
  open,
  morph,
  menuOpacity,
  gridOpacity,
  isClosing,
  interactive,
  menu,
  grid,
}: AttachmentPanelProps) {
  // Where the panel is heading when fully open: the menu's frame at morph 0, the grid's at 1. Both
  // end at the bottom limit, hence the grid's height is that limit less its top.
  const target = useDerivedValue(() => {
    const menuTop = sheetTopFromPlusCenter(plusCenter.get().y, bottomLimit.get());
    return {
      top: mix(morph.get(), menuTop, gridTop.get()),
      width: mix(morph.get(), MENU.width, gridWidth),
      height: mix(morph.get(), MENU_HEIGHT, bottomLimit.get() - gridTop.get()),
    };
  });
  // The contents are invisible up to open 0.15 and full from 0.5, so at 0.325 they are half
  // visible. The scale here is still a width, which each layer divides by its own layout width.
  const content = useDerivedValue(() => ({
    opacity: interpolate(open.get(), [0.15, 0.5], [0, 1], "clamp"),
    scale: target.get().width * mix(open.get(), 0.97, 1),
  }));

  const frame = useAnimatedStyle(() => {
    const { top, width, height } = target.get();
    const { x, y } = plusCenter.get();
    return {
      left: mix(open.get(), x - PLUS_CIRCLE / 2, sheetLeft),
      top: mix(open.get(), y - PLUS_CIRCLE / 2, top),
      width: mix(open.get(), PLUS_CIRCLE, width),
      height: mix(open.get(), PLUS_CIRCLE, height),
    };
  });
  // Capped at 1, so that an open value that overshoots doesn't carry the radius past its final
  // size.
  const corners = useAnimatedStyle(() => ({
    borderRadius: mix(Math.min(open.get(), 1), PLUS_CIRCLE / 2, PANEL_RADIUS),
  }));
  // On its way out it goes with its contents, and doesn't lie empty over the prompt.
  const fadeRange = isClosing ? [0.15, 0.5] : [0, 0.15];
  // On opening, the surface is complete at 0.15, just where the contents begin to appear.
  const surfaceFade = useAnimatedStyle(() => ({ opacity: interpolate(open.get(), fadeRange, [0, 1], "clamp") }));
  const menuLayer = useAnimatedStyle(() => ({
    opacity: menuOpacity.get() * content.get().opacity,
    transform: [{ scale: content.get().scale / MENU.width }],
  }));
  // With open and morph both at 1 the width equals gridWidth, so the grid is drawn at scale 1.
  const gridLayer = useAnimatedStyle(() => ({
    opacity: gridOpacity.get() * content.get().opacity,
    transform: [{ scale: content.get().scale / gridWidth }],
  }));

  return (
    <Animated.View className="absolute" style={frame} pointerEvents="box-none">
      <PanelMaterial style={[StyleSheet.absoluteFill, corners]} fade={surfaceFade} />
      <Animated.View className="overflow-hidden" style={[StyleSheet.absoluteFill, corners]} pointerEvents="box-none">
        <Animated.View
          style={[PANEL_CONTENT, { width: gridWidth, height: gridHeight }, gridLayer]}
          pointerEvents={interactive === "grid" ? "auto" : "none"}
        >
          {grid}
        </Animated.View>
        <Animated.View
          style={[PANEL_CONTENT, { width: MENU.width, height: MENU_HEIGHT }, menuLayer]}
          pointerEvents={interactive === "menu" ? "auto" : "none"}
        >
          {menu}
        </Animated.View>
      </Animated.View>
    </Animated.View>
  );
}
