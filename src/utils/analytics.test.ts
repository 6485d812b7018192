/*
 * Runs the real analytics against three mocked providers and looks mainly at what reaches the last
 * of them. The screen and the user are kept in the module from one call to the next, so the
 * expected values depend on the order of the calls.
 */
import { crashReports } from "@/platform/kits/crash-reports";
import { ZEPHAL_VERSION } from "@/platform/settings";

import { analytics } from "./analytics";

const mockProvider = () => ({
  start: jest.fn(),
  screen: jest.fn(),
  track: jest.fn(),
  identify: jest.fn(),
  reset: jest.fn(),
});
const mockThrowing = mockProvider();
const mockRejecting = mockProvider();
const mockLast = mockProvider();

// Jest lifts this call above the constants. With a getter the list is built only when the
// analytics ask for it, and by then the mocks exist.
jest.mock("@/platform/kits/analytics-providers", () => ({
  get analyticsProviders() {
    return [mockThrowing, mockRejecting, mockLast];
  },
}));

/**
 * These are the values before a screen or a user has been reported.
 */
const common = { group: "/", platform: "android", uid: "nouid", version: ZEPHAL_VERSION };
const sent = () => mockLast.track.mock.lastCall[1];

test("every event is sent with the screen, the user and the version, and with booleans as texts", () => {
  analytics.track({ name: "add_attachment", parameters: { count: 2, source: "photos" } });
  expect(sent()).toEqual({ count: 2, source: "photos", ...common });

  const turn = { is_edit: false, is_zephal_magic: true, is_new_chat: true, is_project: false, is_regenerate: false };
  analytics.screen("/chats");
  analytics.identify({ id: "u1" });
  analytics.track({ name: "generate_response", parameters: { chat_id: "c1", ...turn, model_id: undefined } });
  expect(sent()).toEqual({
    chat_id: "c1",
    is_edit: "false",
    is_zephal_magic: "true",
    is_new_chat: "true",
    is_project: "false",
    is_regenerate: "false",
    ...common,
    group: "/chats",
    uid: "u1",
  });

  // Forgets the user but not the screen, so the next event still has "/chats" as its group.
  analytics.reset();
  analytics.track({ name: "login", parameters: { method: "email" } });
  expect(sent()).toEqual({ method: "email", ...common, group: "/chats" });
});

test("screens and events lead up to a crash report", () => {
  const log = jest.spyOn(crashReports, "log");
  const setAttribute = jest.spyOn(crashReports, "setAttribute");
  analytics.screen("/login");
  analytics.track({ name: "sign_out" });
  expect(log.mock.calls).toEqual([["SCREEN /login"], ["EVENT sign_out"]]);
  expect(setAttribute).toHaveBeenCalledWith("screen", "/login");
});

test("a provider that fails affects neither the others nor the caller", async () => {
  const warned = jest.spyOn(console, "warn").mockImplementation(() => {});
  // One provider fails during the call, the other later through its promise. Both have to end in a
  // warning.
  mockThrowing.identify.mockImplementationOnce(() => {
    throw new Error("not initialised");
  });
  mockRejecting.identify.mockRejectedValueOnce(new Error("offline"));
  analytics.identify({ id: "u2" });
  expect(mockLast.identify).toHaveBeenCalledWith({ id: "u2" });
  // The warnings are written in promise callbacks, which have all run by the time of the next
  // immediate.
  await new Promise(setImmediate);
  expect(warned).toHaveBeenCalledTimes(2);
});
