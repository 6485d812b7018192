import { NavigationBar } from "expo-navigation-bar";
import { StatusBar } from "expo-status-bar";

import { useAppColorScheme, type AppColorScheme } from "./appearance";

/** The style of the clock and the system's buttons, by the colour scheme of the background behind them. */
const BAR_STYLES: Record<AppColorScheme, "light" | "dark"> = { light: "dark", dark: "light" };

/** Keeps the system's bars readable, also over a screen that looks the same in both colour schemes. */
export function SystemBars({ background }: { background?: AppColorScheme }) {
  const scheme = useAppColorScheme();
  const style = BAR_STYLES[background ?? scheme];
  return (
    <>
      <StatusBar style={style} />
      <NavigationBar style={style} />
    </>
  );
}
