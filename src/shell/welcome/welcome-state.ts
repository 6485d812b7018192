import * as v from "valibot";

import { deviceStore } from "@/utils/stores";

/** Which screen shows the welcome card: the home screen, or none. */
export type WelcomeHost = "home" | null;

type WelcomeState = { hasSeenWelcome: boolean; welcomeHost: WelcomeHost };

const useWelcome = deviceStore<WelcomeState>()((): WelcomeState => ({ hasSeenWelcome: false, welcomeHost: null }), {
  name: "app-opens",
  kept: { hasSeenWelcome: v.boolean(), welcomeHost: false },
});

export const queueWelcome = (host: "home"): void => {
  if (!useWelcome.getState().hasSeenWelcome) useWelcome.setState({ welcomeHost: host });
};

/** Call it when the card begins to close, and `removeWelcome` when its animation has ended. */
export const markWelcomeSeen = (): void => useWelcome.setState({ hasSeenWelcome: true });
export const removeWelcome = (): void => useWelcome.setState({ welcomeHost: null });

export const useWelcomeHost = (): WelcomeHost => useWelcome(({ welcomeHost }) => welcomeHost);
