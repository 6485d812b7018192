/*
 * Takes every provider through the same calls, from start to reset, against mocked kits, and then
 * checks what arrived at each kit. The mocks collect calls over the whole loop, so the assertions
 * come after it. Where they compare complete call lists, an extra event fails the test just as a
 * missing one does.
 */
import * as Clarity from "@microsoft/react-native-clarity";
import { logEvent, logScreenView, setUserId } from "@react-native-firebase/analytics";
import { AppEventsLogger, Settings } from "react-native-fbsdk-next";

import type * as Providers from "./analytics-providers";

jest.mock("../settings", () => ({ FACEBOOK_APP_ID: "1", CLARITY_PROJECT_ID: "recorder" }));
jest.mock("@microsoft/react-native-clarity", () => ({ initialize: jest.fn(), setCurrentScreenName: jest.fn() }));
jest.mock("@react-native-firebase/analytics", () => ({
  // The assertions below expect this string as the first argument of the analytics calls.
  getAnalytics: () => "analytics",
  logEvent: jest.fn(),
  logScreenView: jest.fn(),
  setAnalyticsCollectionEnabled: jest.fn(),
  setUserId: jest.fn(),
}));
jest.mock("@react-native-firebase/perf", () => ({ getPerformance: () => ({}) }));
jest.mock("react-native-fbsdk-next", () => ({
  AppEventsLogger: {
    AppEvents: { CompletedRegistration: "registered" },
    AppEventParams: { RegistrationMethod: "by" },
    logEvent: jest.fn(),
    setUserID: jest.fn(),
    setUserData: jest.fn(),
  },
  Settings: { initializeSDK: jest.fn(), setAutoLogAppEventsEnabled: jest.fn() },
}));

/**
 * Loads the real module, whose own imports still get the mocks above.
 */
const { analyticsProviders } = jest.requireActual<typeof Providers>("./analytics-providers");

test("each provider sends the events that it is for", () => {
  // Has the `uid` on top of the event's own parameters, which shows below which kit receives which
  // of the two.
  const sent = { method: "google", uid: "u1" };
  for (const provider of analyticsProviders) {
    provider.start();
    provider.screen("/login");
    provider.track({ name: "sign_up", parameters: { method: "google" } }, sent);
    provider.track({ name: "login", parameters: { method: "google" } }, sent);
    provider.identify({ id: "u1", email: "ada@zephal.test" });
    provider.reset();
  }

  expect(logScreenView).toHaveBeenCalledWith("analytics", { screen_class: "/login", screen_name: "/login" });
  expect(jest.mocked(logEvent).mock.calls).toEqual([
    ["analytics", "sign_up", sent],
    ["analytics", "login", sent],
  ]);
  // The null comes from `reset`, which clears the user after `identify` has set it.
  expect(jest.mocked(setUserId).mock.calls).toEqual([
    ["analytics", "u1"],
    ["analytics", null],
  ]);

  expect(Settings.setAutoLogAppEventsEnabled).toHaveBeenCalledWith(true);
  // Of the two events only the registration arrives here, under the kit's own names and without
  // the `uid`.
  expect(jest.mocked(AppEventsLogger.logEvent).mock.calls).toEqual([["registered", { by: "google" }]]);
  // The empty object is what `reset` sends, to replace the email.
  expect(jest.mocked(AppEventsLogger.setUserData).mock.calls).toEqual([[{ email: "ada@zephal.test" }], [{}]]);

  expect(Clarity.initialize).toHaveBeenCalledWith("recorder");
  expect(Clarity.setCurrentScreenName).toHaveBeenCalledWith("/login");
});
