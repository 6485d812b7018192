import { Uniwind, useUniwind } from "uniwind";
import * as v from "valibot";

import { setLaunchScheme } from "@/platform/device/launch-scheme";
import { analytics } from "@/utils/analytics";
import { setCrashKey } from "@/utils/logger";
import { deviceStore } from "@/utils/stores";

/** In the order in which they are offered. */
export const APPEARANCES = ["system", "light", "dark"] as const;
/** What the user chose; "system" follows the device. */
export type AppearanceSetting = (typeof APPEARANCES)[number];
/** What the interface draws in: a theme of global.css. */
export type AppColorScheme = ReturnType<typeof useUniwind>["theme"];

function applyAppearance(appearance: AppearanceSetting): void {
  void setLaunchScheme(appearance);
  Uniwind.setTheme(appearance);
}

type Appearance = {
  appearance: AppearanceSetting;
  setAppearance: (value: AppearanceSetting) => void;
};

export const useAppearance = deviceStore<Appearance>()(
  (set) => ({
    appearance: "system",
    setAppearance: (appearance) => {
      set({ appearance });
      applyAppearance(appearance);
      setCrashKey("theme", appearance);
      analytics.track({ name: "toggle_theme", parameters: { theme: appearance } });
    },
  }),
  { name: "appearance", kept: { appearance: v.picklist(APPEARANCES) } },
);

export const useAppColorScheme = (): AppColorScheme => useUniwind().theme;

// Before anything is drawn, so that a dark app on a light device doesn't begin with a white flash.
const stored = useAppearance.getState().appearance;
if (stored !== "system") applyAppearance(stored);
setCrashKey("theme", stored);
