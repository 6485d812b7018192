import { useAppColorScheme, type AppColorScheme } from "../theme/appearance";
import { COLORS } from "./panel-constants";

export type PanelTheme = {
  scheme: AppColorScheme;
  /** The hairline around a panel. */
  edge: string;
  /** Behind a menu's icon. */
  iconWell: string;
  /** The translucent ground of a panel, and the opaque one where nothing shows through. */
  material: string;
  materialFlat: string;
  text: string;
};

const LIGHT: PanelTheme = {
  scheme: "light",
  edge: "rgba(0,0,0,0.1)",
  iconWell: "rgba(0,0,0,0.07)",
  material: "rgba(255,255,255,0.55)",
  materialFlat: "#FCFCFE",
  text: "#0A0A0A",
};

const DARK: PanelTheme = {
  scheme: "dark",
  edge: "transparent",
  iconWell: COLORS.iconWell,
  material: COLORS.material,
  materialFlat: COLORS.materialFlat,
  text: COLORS.text,
};

/** The palette of the chat screen's floating panels. */
export function usePanelTheme(): PanelTheme {
  return useAppColorScheme() === "dark" ? DARK : LIGHT;
}
