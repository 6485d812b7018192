import type { ViewStyle } from "react-native";

/** Between a panel and the edges of the chat column. */
export const GUTTER = 12;
export const PANEL_RADIUS = 30;

/** Of photos and the camera, which are dark in both schemes. */
export const COLORS = {
  background: "#000000",
  placeholder: "#777777",
  text: "#FFFFFF",
  accentGlass: "#056DE7",
  photoFill: "#141414",
} as const;

export const MENU = {
  width: 280,
  itemHeight: 66,
  paddingVertical: 12,
  iconWell: 42,
  iconSize: 22,
  iconInset: 24,
  labelGap: 18,
  /** How far below the plus button's centre the menu's centre lies. */
  centerOffset: 7,
} as const;

const MENU_ITEMS = 4;
export const MENU_HEIGHT = MENU.itemHeight * MENU_ITEMS + MENU.paddingVertical * 2;

/** The share of the window that the panel's large face takes above its lowest point. */
const GRID_SHEET_FRACTION = 0.58;

export const BOTTOM_BAR = {
  inset: 25,
  controlSize: 46,
  backIcon: 22,
} as const;

export const CAMERA = {
  shutterSize: 68,
  shutterPadding: 4,
  optionIcon: 22,
  optionGap: 10,
  optionStartScale: 0.35,
  quality: 0.85,
} as const;

/** In ms. */
export const DURATION = { attach: 340, crossfade: 150 } as const;

/** Holds what lies in a panel in its place while the panel changes its shape. */
export const PANEL_CONTENT: ViewStyle = { position: "absolute", left: 0, top: 0, transformOrigin: "top left" };

/** The top of the plus menu, all in window coordinates; `bottomLimit` is the lowest place it may reach. */
export function sheetTopFromPlusCenter(plusCenterY: number, bottomLimit: number): number {
  "worklet";
  return Math.min(plusCenterY + MENU.centerOffset - MENU_HEIGHT / 2, bottomLimit - MENU_HEIGHT);
}

/** The top of the large face, in window coordinates. */
export function sheetTopForGrid(bottomLimit: number, windowHeight: number, topInset: number): number {
  "worklet";
  return Math.max(bottomLimit - windowHeight * GRID_SHEET_FRACTION, topInset + GUTTER);
}
