import { NavigationBar } from "expo-navigation-bar";
import { StatusBar } from "expo-status-bar";

import { useAppColorScheme, type AppColorScheme } from "./appearance";

/** The colour of clock and system buttons, by that of the ground they stand on. */
const SIGNS: Record<AppColorScheme, "light" | "dark"> = { light: "dark", dark: "light" };

/** Keeps the system's bars readable over the app, or over a ground that is the same in all schemes. */
export function SystemBars({ ground }: { ground?: AppColorScheme }) {
  const scheme = useAppColorScheme();
  const signs = SIGNS[ground ?? scheme];
  return (
    <>
      <StatusBar style={signs} />
      <NavigationBar style={signs} />
    </>
  );
}
