import { DarkTheme, DefaultTheme, ThemeProvider as RouterThemeProvider } from "expo-router";
import { setBackgroundColorAsync } from "expo-system-ui";
import { useEffect, type ReactNode } from "react";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useCSSVariable } from "uniwind";

import { useAppColorScheme, type AppColorScheme } from "@/design/theme/appearance";
import { BackButton } from "@/design/header/back-to-chat";
import { useThemeColor } from "@/design/theme/colors";

/** Browsers only: a phone's header keeps these distances by itself, and a long title away from the buttons. */
const sides = {
  headerLeftContainerStyle: { paddingStart: 16 },
  headerTitleContainerStyle: { marginStart: 0, flexShrink: 1 },
  headerRightContainerStyle: { paddingStart: 8, paddingEnd: 16, flexBasis: "auto" },
} as const;

/** The look that the screens of all stacks share. */
export function useScreenOptions() {
  const { left, right } = useSafeAreaInsets();
  const [semibold, bold] = useCSSVariable(["--font-semibold", "--font-bold"]);
  return {
    ...sides,
    headerTintColor: useThemeColor("foreground"),
    headerStyle: { backgroundColor: useThemeColor("background") },
    headerTitleStyle: { fontFamily: String(semibold), fontWeight: "600" },
    headerLargeTitleStyle: { fontFamily: String(bold), fontWeight: "700" },
    headerShadowVisible: false,
    headerLargeTitleShadowVisible: false,
    headerLeft: () => <BackButton />,
    // On a turned phone the system may have its buttons at the left or right.
    contentStyle: { paddingLeft: left, paddingRight: right },
  } as const;
}

const THEMES: Record<AppColorScheme, typeof DefaultTheme> = { light: DefaultTheme, dark: DarkTheme };

/** Gives the navigation's own views the app's colours. */
export function ThemeProvider({ children }: { children: ReactNode }) {
  const base = THEMES[useAppColorScheme()];
  const colors = {
    ...base.colors,
    background: useThemeColor("background"),
    card: useThemeColor("background"),
    text: useThemeColor("foreground"),
    border: useThemeColor("border"),
  };
  return <RouterThemeProvider value={{ ...base, colors }}>{children}</RouterThemeProvider>;
}

/** The window behind the app shows through while it turns or resizes, so it takes the app's colour. */
export function useSystemBackgroundColor(): void {
  const color = useThemeColor("background");
  useEffect(() => {
    setBackgroundColorAsync(color).catch(() => undefined);
  }, [color]);
}
