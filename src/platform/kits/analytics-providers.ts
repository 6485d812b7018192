import * as Clarity from "@microsoft/react-native-clarity";
import {
  getAnalytics,
  logEvent,
  logScreenView,
  setAnalyticsCollectionEnabled,
  setUserId,
} from "@react-native-firebase/analytics";
import { getPerformance } from "@react-native-firebase/perf";
import { AppEventsLogger, Settings } from "react-native-fbsdk-next";

import { CLARITY_PROJECT_ID, FACEBOOK_APP_ID } from "../settings";

export type AnalyticsUser = {
  id: string;
  email?: string | null;
  name?: string | null;
};

export type TrackedEvent = {
  name: string;
  /** Without those that are sent with every event. */
  parameters?: Readonly<Record<string, string | number | boolean | undefined>>;
};

export type SentParameters = Readonly<Record<string, string | number>>;

/** An analytics service. Each function may throw or reject. */
export type AnalyticsProvider = {
  start: () => unknown;
  screen: (name: string) => unknown;
  track: (event: TrackedEvent, sent: SentParameters) => unknown;
  identify: (user: AnalyticsUser) => unknown;
  reset: () => unknown;
};

const firebase: AnalyticsProvider = {
  start: () => {
    getPerformance().dataCollectionEnabled = true;
    return setAnalyticsCollectionEnabled(getAnalytics(), true);
  },
  screen: (name) => logScreenView(getAnalytics(), { screen_class: name, screen_name: name }),
  track: ({ name }, sent) => logEvent(getAnalytics(), name, sent),
  identify: ({ id }) => setUserId(getAnalytics(), id),
  reset: () => setUserId(getAnalytics(), null),
};

const facebook: AnalyticsProvider = {
  start: () => {
    Settings.initializeSDK();
    Settings.setAutoLogAppEventsEnabled(true);
  },
  screen: () => {},
  track: ({ name, parameters }) => {
    if (name !== "sign_up") return;
    const { AppEvents, AppEventParams } = AppEventsLogger;
    AppEventsLogger.logEvent(AppEvents.CompletedRegistration, {
      [AppEventParams.RegistrationMethod]: String(parameters?.method),
    });
  },
  identify: ({ id, email, name }) => {
    AppEventsLogger.setUserID(id);
    AppEventsLogger.setUserData({ ...(email && { email }), ...(name && { firstName: name }) });
  },
  reset: () => {
    AppEventsLogger.setUserID(null);
    AppEventsLogger.setUserData({});
  },
};

const clarity: AnalyticsProvider = {
  start: () => Clarity.initialize(CLARITY_PROJECT_ID),
  screen: (name) => Clarity.setCurrentScreenName(name),
  track: () => {},
  identify: () => {},
  reset: () => {},
};

/** A service without an id in the build's settings is left out. */
export const analyticsProviders: readonly AnalyticsProvider[] = [
  firebase,
  ...(FACEBOOK_APP_ID ? [facebook] : []),
  ...(CLARITY_PROJECT_ID ? [clarity] : []),
];
