/*
 * Checks what the logger passes on for a failure, a context or a crash attribute, and that a
 * failing reporter stays without effect on the caller. The three spies are set up once and shared,
 * and `beforeEach` clears their recorded calls, so each test counts its own. The table covers how
 * a failure turns into text; the tests after it cover what is built around that text.
 */
import { crashReports } from "@/platform/kits/crash-reports";
import { deviceLog } from "@/platform/device/device-log";

import { logger, setCrashKey, setLoggerUser } from "./logger";

const reported = jest.spyOn(crashReports, "log");
const recorded = jest.spyOn(crashReports, "recordError");
const printed = jest.spyOn(deviceLog, "error").mockImplementation(() => {});

beforeEach(() => jest.clearAllMocks());

/**
 * Builds the errors from the outside in: `chain("a", "b")` is an error "a" whose cause is an error
 * "b". The last one gets no cause, so its description ends without an arrow.
 */
const chain = (...messages: string[]): Error | undefined => {
  const [message, ...rest] = messages;
  return message === undefined
    ? undefined
    : new Error(message, rest.length > 0 ? { cause: chain(...rest) } : undefined);
};
/**
 * `JSON.stringify` throws on an object that contains itself, which sends `describe` to its
 * fallback.
 */
const cycle: Record<string, unknown> = {};
cycle.self = cycle;

// In the long chain "a" is described at depth 0 and "e" at depth 4; "f" would be depth 5, over
// MAX_CAUSES, and becomes "…". A cause of null is still described, because only undefined counts
// as no cause.
test.each([
  { name: "a text", failure: "offline", described: "offline" },
  { name: "nothing", failure: null, described: "null" },
  { name: "a record", failure: { code: 7 }, described: '{"code":7}' },
  { name: "a record that holds itself", failure: cycle, described: "[object Object]" },
  { name: "an error", failure: new TypeError("no"), described: "TypeError: no" },
  { name: "an error with an empty cause", failure: new Error("a", { cause: null }), described: "Error: a <- null" },
  {
    name: "four causes at most",
    failure: chain("a", "b", "c", "d", "e", "f"),
    described: "Error: a <- Error: b <- Error: c <- Error: d <- Error: e <- …",
  },
])("describes $name", ({ failure, described }) => {
  logger.error(failure, "ERROR/APP/RENDER_FAILED");
  expect(reported).toHaveBeenCalledWith(`ERROR/APP/RENDER_FAILED ${described}`);
});

test("an error goes to the log with its context, then its stack to the device, and becomes a report", () => {
  const failure = new Error("cut off");
  logger.error(failure, "ERROR/CHAT/TURN_FAILED", { chatId: "c1", frames: undefined, hasStarted: true });

  // `frames` is absent because `JSON.stringify` drops undefined values.
  const line = 'ERROR/CHAT/TURN_FAILED Error: cut off {"chatId":"c1","hasStarted":true}';
  expect(printed.mock.calls).toEqual([[line], [failure.stack]]);
  expect(reported.mock.calls).toEqual([[line]]);
  expect(recorded.mock.calls).toEqual([[failure, "ERROR/CHAT/TURN_FAILED"]]);
});

test("a thrown value that is no Error is reported as an Error with its description", () => {
  logger.error("offline", "ERROR/APP/RENDER_FAILED");
  // A text has no stack, so nothing follows the line.
  expect(printed).toHaveBeenCalledTimes(1);
  expect(recorded).toHaveBeenCalledWith(new Error("offline"), "ERROR/APP/RENDER_FAILED");
});

test("an empty context is written too", () => {
  logger.info({}, "INFO/APP/FOREGROUND");
  expect(reported).toHaveBeenCalledWith("INFO/APP/FOREGROUND {}");
});

test("a failing crash reporter makes no log call throw", async () => {
  jest.spyOn(console, "warn").mockImplementation(() => {});
  // The reporter fails in both possible ways: `log` throws at once, which the `try` in `guarded`
  // catches, and `setAttribute` returns a promise that rejects, which needs the `catch` handler
  // there.
  reported.mockImplementationOnce(() => {
    throw new Error("not configured");
  });
  jest.spyOn(crashReports, "setAttribute").mockRejectedValueOnce(new Error("not configured"));
  logger.warn({ action: "share" }, "WARN/CHAT/HEADER_ACTION_FAILED");
  setCrashKey("answering_count", 0);
  // Lets a turn of the event loop pass, so that an unhandled rejection would show while this test
  // still runs.
  await new Promise(setImmediate);
});

test("crash attributes and the user are texts", () => {
  const setAttribute = jest.spyOn(crashReports, "setAttribute");
  const setUser = jest.spyOn(crashReports, "setUser");
  setCrashKey("answering_count", 0);
  setLoggerUser();
  expect(setAttribute).toHaveBeenCalledWith("answering_count", "0");
  expect(setUser).toHaveBeenCalledWith("");
});
