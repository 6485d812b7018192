import {
  analyticsProviders,
  type AnalyticsProvider,
  type AnalyticsUser,
  type SentParameters,
} from "@/platform/kits/analytics-providers";
import { ZEPHAL_VERSION } from "@/platform/settings";

import type { AnalyticsEvent } from "./events";
import { logger, setCrashKey } from "./logger";

export type { AnalyticsUser } from "@/platform/kits/analytics-providers";

let group = "/";
let user: AnalyticsUser | undefined;

/** Everything that the app reports about its use. Nothing here throws or waits. */
export const analytics = {
  start: () => tellProviders((provider) => provider.start()),

  screen(name: string): void {
    group = name;
    setCrashKey("screen", name);
    logger.breadcrumb(`SCREEN ${name}`);
    tellProviders((provider) => provider.screen(name));
  },

  track(event: AnalyticsEvent): void {
    logger.breadcrumb(`EVENT ${event.name}`);
    const sent = sentParameters(event);
    tellProviders((provider) => provider.track(event, sent));
  },

  identify(next: AnalyticsUser): void {
    user = next;
    tellProviders((provider) => provider.identify(next));
  },

  reset(): void {
    user = undefined;
    tellProviders((provider) => provider.reset());
  },
};

function sentParameters({ parameters }: AnalyticsEvent): SentParameters {
  const all = { ...parameters, group, platform: "android", uid: user?.id || "nouid", version: ZEPHAL_VERSION };
  return Object.fromEntries(
    Object.entries(all)
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([name, value]) => [name, typeof value === "boolean" ? String(value) : value]),
  );
}

/** One service that fails disturbs neither the others nor the caller. */
function tellProviders(tell: (provider: AnalyticsProvider) => unknown): void {
  for (const provider of analyticsProviders) {
    // A promise's body turns what is thrown at once into a rejection too.
    new Promise((resolve) => resolve(tell(provider))).catch((error) => console.warn("Analytics failed", error));
  }
}
