import { useAppColorScheme } from "./appearance";

const LIGHT = {
  surface: "#FFFFFF",
  cardSurface: "#FFFFFF",
  chipSurface: "#F1F1F1",
  border: "#E2E2E2",
  text: "#1C1B1F",
  iconContent: "#26252A",
  iconStroke: 2.2,
  secondaryText: "#666666",
  selection: "#DADADA",
  action: "#0A0A0A",
  actionContent: "#FFFFFF",
  disabledAction: "#1C1B1F1F",
  disabledActionContent: "#1C1B1F61",
};

export type ComposerColors = typeof LIGHT;

const DARK: ComposerColors = {
  surface: "#0A0A0A",
  cardSurface: "#161616",
  chipSurface: "#242424",
  border: "#FFFFFF1F",
  text: "#EDEDED",
  iconContent: "#EDEDED",
  iconStroke: 1.8,
  secondaryText: "#A1A1A1",
  selection: "#333333",
  action: "#F5F5F5",
  actionContent: "#0A0A0A",
  disabledAction: "#EDEDED1F",
  disabledActionContent: "#EDEDED61",
};

export function useComposerColors(): ComposerColors {
  return useAppColorScheme() === "dark" ? DARK : LIGHT;
}
