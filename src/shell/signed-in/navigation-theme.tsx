import { DarkTheme, DefaultTheme, ThemeProvider as RouterThemeProvider } from "expo-router";
import type { ReactNode } from "react";

import { useAppColorScheme } from "@/design/theme/appearance";
import { useThemeColor } from "@/design/theme/colors";

/** Gives the navigation's own views the app's colours. */
export function ThemeProvider({ children }: { children: ReactNode }) {
  const base = useAppColorScheme() === "dark" ? DarkTheme : DefaultTheme;
  const colors = {
    ...base.colors,
    background: useThemeColor("background"),
    card: useThemeColor("background"),
    text: useThemeColor("foreground"),
    border: useThemeColor("border"),
  };
  return <RouterThemeProvider value={{ ...base, colors }}>{children}</RouterThemeProvider>;
}
