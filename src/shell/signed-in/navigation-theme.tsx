import { DarkTheme, DefaultTheme, ThemeProvider as RouterThemeProvider } from "expo-router";
import { setBackgroundColorAsync } from "expo-system-ui";
import { useEffect, type ReactNode } from "react";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useCSSVariable } from "uniwind";

import { useAppColorScheme, type AppColorScheme } from "@/design/theme/appearance";
import { BackButton } from "@/design/header/back-to-chat";
import { useThemeColor } from "@/design/theme/colors";

/** For browsers, whose header has no padding, and where a long title would cover the buttons. */
const headerLayout = {
  headerLeftContainerStyle: { paddingStart: 16 },
  headerTitleContainerStyle: { marginStart: 0, flexShrink: 1 },
  headerRightContainerStyle: { paddingStart: 8, paddingEnd: 16, flexBasis: "auto" },
} as const;

/** The options that the screens of all stacks share. */
export function useScreenOptions() {
  const { left, right } = useSafeAreaInsets();
  const semibold = useCSSVariable("--font-semibold");
  return {
    ...headerLayout,
    headerTintColor: useThemeColor("foreground"),
    headerStyle: { backgroundColor: useThemeColor("background") },
    headerTitleStyle: { fontFamily: String(semibold), fontWeight: "600" },
    headerShadowVisible: false,
    headerLeft: () => <BackButton />,
    // In landscape the system's buttons may be at the left or right.
    contentStyle: { paddingLeft: left, paddingRight: right },
  } as const;
}

const THEMES: Record<AppColorScheme, typeof DefaultTheme> = { light: DefaultTheme, dark: DarkTheme };

/** Sets the colours of the views that belong to the navigation library. */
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

/** The window's background is visible while the phone is rotated or the window resized, so it gets the app's colour. */
export function useSystemBackgroundColor(): void {
  const color = useThemeColor("background");
  useEffect(() => {
    setBackgroundColorAsync(color).catch(() => undefined);
  }, [color]);
}
