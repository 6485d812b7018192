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

/** Everything that the app reports about its use. Nothing here throws or keeps the caller waiting. */
export const analytics = {
  start: () => callProviders((provider) => provider.start()),

  screen(name: string): void {
    group = name;
    setCrashKey("screen", name);
    logger.breadcrumb(`SCREEN ${name}`);
    callProviders((provider) => provider.screen(name));
  },

  track(event: AnalyticsEvent): void {
    logger.breadcrumb(`EVENT ${event.name}`);
    const sent = sentParameters(event);
    callProviders((provider) => provider.track(event, sent));
  },

  identify(next: AnalyticsUser): void {
    user = next;
    callProviders((provider) => provider.identify(next));
  },

  reset(): void {
    user = undefined;
    callProviders((provider) => provider.reset());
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

/** Calls every provider. One that fails affects neither the others nor the caller. */
function callProviders(call: (provider: AnalyticsProvider) => unknown): void {
  for (const provider of analyticsProviders) {
    // Inside a promise, synchronous errors end in `catch` too.
    new Promise((resolve) => resolve(call(provider))).catch((error) => console.warn("Analytics failed", error));
  }
}
