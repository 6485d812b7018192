/*
 * Renders the failure view with the real server store and a mocked session, and checks when the
 * way back to production is offered and what pressing it does.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";

import { getVexorBaseUrl, useBackend } from "@/api/server-url";
import * as settings from "@/platform/settings";

import { SignInFailed } from "./sign-in-failed";

/**
 * Reads the base URL at the moment of the call, so the last check also proves that the URL was
 * reset before the status was refreshed.
 */
const mockRefresh = jest.fn(() => getVexorBaseUrl());
jest.mock("@/api/session", () => ({
  useAuth: (select: (auth: object) => unknown) => select({ refreshStatus: mockRefresh }),
}));

test.each([
  { isInternal: true, url: "https://wrong.test", isOffered: true },
  { isInternal: true, url: null, isOffered: false },
  { isInternal: false, url: "https://wrong.test", isOffered: false },
])("the way back to production, internal: $isInternal, from $url: $isOffered", ({ isInternal, url, isOffered }) => {
  jest.replaceProperty(settings, "IS_INTERNAL_BUILD", isInternal);
  useBackend.getState().setUrl(url);
  render(<SignInFailed message="Connection lost." />);
  const button = screen.queryByRole("button", { name: "Production" });
  expect(button !== null).toBe(isOffered);
  if (!button) return;
  fireEvent.press(button);
  expect(mockRefresh).toHaveLastReturnedWith(settings.VEXOR_BASE_URL);
});
