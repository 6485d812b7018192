import type { AnalyticsProvider } from "./analytics-providers";

export type { AnalyticsProvider, AnalyticsUser, SentParameters, TrackedEvent } from "./analytics-providers";

/** A browser is only used for development and tests, so it prints what a phone would send. */
const consoleProvider: AnalyticsProvider = {
  start: () => {},
  screen: (name) => console.debug("[screen]", name),
  track: ({ name }, sent) => console.debug("[event]", name, sent),
  identify: ({ id }) => console.debug("[user]", id),
  reset: () => console.debug("[user]", "nobody"),
};

export const analyticsProviders: readonly AnalyticsProvider[] = __DEV__ ? [consoleProvider] : [];
