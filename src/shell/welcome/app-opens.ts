import * as v from "valibot";
import { create } from "zustand";

import { persisted } from "@/utils/persisted";

/** Where the welcome card waits to be shown: the chat screen of the home route, or nowhere. */
export type WelcomeHost = "home" | null;

type AppOpens = { hasSeenWelcome: boolean; welcomeHost: WelcomeHost };

const useAppOpens = create<AppOpens>()(
  persisted((): AppOpens => ({ hasSeenWelcome: false, welcomeHost: null }), {
    name: "app-opens",
    scope: "device",
    version: 1,
    kept: { hasSeenWelcome: v.boolean() },
  }),
);

export const queueWelcome = (host: "home"): void => {
  if (!useAppOpens.getState().hasSeenWelcome) useAppOpens.setState({ welcomeHost: host });
};

export const markWelcomeSeen = (): void => useAppOpens.setState({ hasSeenWelcome: true, welcomeHost: null });

export const useWelcomeHost = (): WelcomeHost => useAppOpens(({ welcomeHost }) => welcomeHost);
