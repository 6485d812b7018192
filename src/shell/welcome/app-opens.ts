import * as v from "valibot";

import { deviceStore } from "@/utils/stores";

/** Where the welcome card waits to be shown: the chat screen of the home route, or nowhere. */
export type WelcomeHost = "home" | null;

type AppOpens = { hasSeenWelcome: boolean; welcomeHost: WelcomeHost };

const useAppOpens = deviceStore<AppOpens>()((): AppOpens => ({ hasSeenWelcome: false, welcomeHost: null }), {
  name: "app-opens",
  kept: { hasSeenWelcome: v.boolean(), welcomeHost: false },
});

export const queueWelcome = (host: "home"): void => {
  if (!useAppOpens.getState().hasSeenWelcome) useAppOpens.setState({ welcomeHost: host });
};

/** From here on it never comes back; it may still be on its way out. */
export const markWelcomeSeen = (): void => useAppOpens.setState({ hasSeenWelcome: true });
export const removeWelcome = (): void => useAppOpens.setState({ welcomeHost: null });

export const useWelcomeHost = (): WelcomeHost => useAppOpens(({ welcomeHost }) => welcomeHost);
