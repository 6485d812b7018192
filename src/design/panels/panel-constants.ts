import type { ViewStyle } from "react-native";

import { SPRING } from "../theme/springs";

/** Between a panel and the edges of the chat column. */
export const GUTTER = 12;
export const SURFACE_RADIUS = 30;

/** Of what is dark in both schemes, and of the dark panels. */
export const COLORS = {
  background: "#000000",
  surface: "#1D1D1D",
  placeholder: "#777777",
  text: "#FFFFFF",
  accent: "#007AFF",
  accentGlass: "#056DE7",
  controlScrim: "rgba(0,0,0,0.31)",
  iconWell: "rgba(255,255,255,0.09)",
  material: "rgba(255,255,255,0.047)",
  materialFlat: "#1E1E1E",
  photoFill: "#141414",
} as const;

export const COMPOSER = {
  radius: 30,
  rowHeight: 58,
  rowPaddingLeft: 18,
  plusHit: 36,
  plusWell: 40,
  keyboardGap: 12,
  stripPaddingTop: 8,
  stripGap: 7,
  thumbSize: 76,
  thumbRadius: 22,
  thumbGap: 7,
  removeBadge: 17,
  removeBadgeInset: 6,
  actionSize: 36,
  plusSize: 24,
  /** How far the plus glyph moves aside while it turns. */
  plusSlide: 16,
  micSize: 24,
  fieldSize: 17,
} as const;

export const COMPOSER_STRIP_HEIGHT = COMPOSER.stripPaddingTop + COMPOSER.thumbSize + COMPOSER.stripGap;

export const MENU = {
  width: 280,
  itemHeight: 66,
  paddingVertical: 12,
  radius: 30,
  iconWell: 42,
  iconSize: 22,
  iconInset: 24,
  labelGap: 18,
  /** How far below the plus button's centre the menu's centre lies. */
  centerOffset: 7,
} as const;

const MENU_ITEMS = 4;
export const MENU_HEIGHT = MENU.itemHeight * MENU_ITEMS + MENU.paddingVertical * 2;

export const GRID = {
  minColumns: 3,
  cellTarget: 120,
  gap: 1.5,
  cellRadius: 2,
  panelRadius: 30,
  badgeSize: 23,
  badgeRing: 2,
  badgeInset: 4,
} as const;

/** The share of the window that the photo grid takes above its lowest point. */
const GRID_SHEET_FRACTION = 0.58;

export const BOTTOM_BAR = {
  inset: 25,
  controlSize: 46,
  backIcon: 22,
  pillHeight: 43,
  pillPaddingHorizontal: 22,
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
export const DURATION = { panel: SPRING.panel.duration, attach: 340, crossfade: 150, pill: 160 } as const;

/** Holds what lies in a panel in its place while the panel changes its shape. */
export const PANEL_CONTENT: ViewStyle = { position: "absolute", left: 0, top: 0, transformOrigin: "top left" };

/** The top of the plus menu, all in window coordinates; `bottomLimit` is the lowest place it may reach. */
export function sheetTopFromPlusCenter(plusCenterY: number, bottomLimit: number): number {
  "worklet";
  return Math.min(plusCenterY + MENU.centerOffset - MENU_HEIGHT / 2, bottomLimit - MENU_HEIGHT);
}

/** The top of the photo grid, in window coordinates. */
export function sheetTopForGrid(bottomLimit: number, windowHeight: number, topInset: number): number {
  "worklet";
  return Math.max(bottomLimit - windowHeight * GRID_SHEET_FRACTION, topInset + GUTTER);
}

/** From a at 0 to b at 1, and on in both directions, so that a spring's overshoot shows. */
export function mix(progress: number, a: number, b: number): number {
  "worklet";
  return a + (b - a) * progress;
}
