import type { AnalyticsProvider } from "./analytics-providers";

export type { AnalyticsProvider, AnalyticsUser, SentParameters, TrackedEvent } from "./analytics-providers";

/** Browsers serve development and tests: what a phone would send can be read in the console. */
const printing: AnalyticsProvider = {
  start: () => {},
  screen: (name) => console.debug("[screen]", name),
  track: ({ name }, sent) => console.debug("[event]", name, sent),
  identify: ({ id }) => console.debug("[user]", id),
  reset: () => console.debug("[user]", "nobody"),
};

export const analyticsProviders: readonly AnalyticsProvider[] = __DEV__ ? [printing] : [];
