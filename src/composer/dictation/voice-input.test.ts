/*
 * Drives dictation from start to end without a microphone and checks the prompt, the status and
 * the announcements. The speech module is mocked: `startVoiceInput` passes it a listener, and the
 * tests call that listener as a recogniser would. Text comes back through the function given to
 * `bindVoiceInput`, which here writes to `prompt`. The dictation state belongs to the module and
 * not to a test, so a composer is bound before each test and let go after it.
 */
import { i18n } from "@/i18n";
import { watchAppInFront } from "@/platform/device/app-in-front";
import { deviceLog } from "@/platform/device/device-log";
import { announce } from "@/platform/interaction/announce";
import {
  requestSpeechPermission,
  type SpeechListener,
  type SpeechPermission,
  startRecognition,
} from "@/platform/media/speech";
import { analytics } from "@/utils/analytics";

import { speechLanguage } from "./speech-language";
import {
  bindVoiceInput,
  cancelVoiceInput,
  dismissVoiceError,
  endVoiceInput,
  isReturningFromDictation,
  startVoiceInput,
  stopVoiceInput,
  useVoiceInput,
} from "./voice-input";
import { addVoiceLevel, useVoiceLevels } from "./voice-levels";

jest.mock("@/platform/media/speech", () => ({ requestSpeechPermission: jest.fn(), startRecognition: jest.fn() }));
jest.mock("@/platform/interaction/announce", () => ({ announce: jest.fn() }));
// Returns a function because the watcher's result is used to stop watching. Tests fetch the
// callback from the mock to play the app's leaving.
jest.mock("@/platform/device/app-in-front", () => ({ watchAppInFront: jest.fn(() => () => {}) }));
// A British device, so that the tag in use, "en-GB", differs from the plain "en-US" for English.
jest.mock("@/platform/device/locales", () => ({
  deviceLocales: () => [{ languageCode: "en", languageTag: "en-GB", regionCode: "GB", languageRegionCode: "GB" }],
}));
jest.mock("@/utils/analytics", () => ({ analytics: { track: jest.fn() } }));

const askPermission = jest.mocked(requestSpeechPermission);
const recognise = jest.mocked(startRecognition);
const dictation = useVoiceInput.getState;

let prompt: string;
const write = (text: string) => {
  prompt = text;
};
let close: () => void;

/** The listener and the result of the latest call of `startRecognition`. */
const listener = () => recognise.mock.lastCall?.[1] as SpeechListener;
/**
 * Like `listener`, looks at the latest call, so after a second try both refer to the new
 * recogniser.
 */
const recognition = () => recognise.mock.results.at(-1)?.value as { stop: jest.Mock; abort: jest.Mock };

/**
 * Leaves dictation running: the permission is awaited inside `startVoiceInput`, and `onStart` has
 * to be called by hand because the mock never reports anything by itself.
 */
async function dictateBehind(text: string) {
  prompt = text;
  await startVoiceInput(text);
  listener().onStart();
}

beforeEach(() => {
  jest.clearAllMocks();
  jest.useFakeTimers({ now: 1_000_000 });
  // `mockReset` also drops answers that a single test has set, which `clearAllMocks` above leaves
  // in place.
  askPermission.mockReset().mockResolvedValue("granted");
  recognise.mockReset().mockImplementation(() => ({ stop: jest.fn(), abort: jest.fn() }));
  close = bindVoiceInput(write);
});
afterEach(() => close());

test("what is heard follows the typed text after one blank once dictation stops, and is read out at its end", async () => {
  await dictateBehind("Hello ");
  listener().onResult("wor", false);
  // Nothing is written to the prompt while the user still speaks.
  expect(prompt).toBe("Hello ");
  listener().onResult("world", true);
  listener().onResult(" how are", false);
  stopVoiceInput();
  // The typed "Hello ", the final "world" and the unfinished " how are" are joined with one blank
  // each, though two of them bring their own.
  expect(prompt).toBe("Hello world how are");
  expect(recognition().stop).toHaveBeenCalled();

  // The final phrase that comes after the stop replaces the unfinished " how are", but not the
  // final "world" before it. Only `onEnd` has the whole text read out, so until then the start is
  // the sole announcement.
  listener().onResult("How are you?", true);
  expect(prompt).toBe("Hello world How are you?");
  expect(announce).toHaveBeenCalledTimes(1);
  listener().onEnd();
  expect(dictation().status).toBe("idle");
  expect(jest.mocked(announce).mock.calls).toEqual([["Dictate message"], ["Hello world How are you?"]]);
});

test("no blank comes between phrases in a language that writes none", async () => {
  i18n.changeLanguage("ja");
  await dictateBehind("潮の");
  listener().onResult("満ち引き", true);
  listener().onResult("とは", true);
  stopVoiceInput();
  // Set back before the check, so that a failure doesn't leave the later tests in Japanese.
  i18n.changeLanguage("en");
  expect(prompt).toBe("潮の満ち引きとは");
});

test("leaving the app ends it and keeps what was heard, but not while the system asks for the microphone", async () => {
  const leaveApp = () => jest.mocked(watchAppInFront).mock.lastCall?.[0](false);
  // Not awaited, so that the app is left between the question for permission and its answer. The
  // system's own dialog can take the app out of the front, which must not end dictation.
  const started = startVoiceInput("Hello");
  leaveApp();
  await started;
  expect(dictation().status).toBe("starting");

  listener().onStart();
  listener().onResult("world", true);
  leaveApp();
  expect(prompt).toBe("Hello world");
  expect(recognition().stop).toHaveBeenCalled();
});

test("cancelling restores the prompt, spaces included", async () => {
  await dictateBehind("Hello ");
  listener().onResult("world", true);
  cancelVoiceInput();
  expect(prompt).toBe("Hello ");
  expect(recognition().abort).toHaveBeenCalled();
  // The return is reported right after the cancel and is over 500 ms later.
  expect(isReturningFromDictation()).toBe(true);
  jest.advanceTimersByTime(500);
  expect(isReturningFromDictation()).toBe(false);
});

test("hearing nothing leaves the prompt alone", async () => {
  await dictateBehind(" Hello");
  stopVoiceInput();
  expect(prompt).toBe(" Hello");
});

test("a recogniser that never ends is given up, and so are last words that the user doesn't wait for", async () => {
  await dictateBehind("");
  stopVoiceInput();
  // The limit is 1500 ms after the stop: one millisecond earlier the recogniser still has its
  // chance.
  jest.advanceTimersByTime(1499);
  expect(dictation().status).toBe("stopping");
  jest.advanceTimersByTime(1);
  expect(dictation().status).toBe("idle");

  await dictateBehind("");
  stopVoiceInput();
  // Doesn't wait for the limit: the recogniser is aborted at once.
  endVoiceInput();
  expect(recognition().abort).toHaveBeenCalled();
  expect(dictation().status).toBe("idle");
});

test("a stop that overtakes the recogniser's start is said again", async () => {
  await startVoiceInput("");
  stopVoiceInput();
  listener().onStart();
  // One call comes from the stop itself and one from the late `onStart`, which must not turn the
  // status back to listening.
  expect(recognition().stop).toHaveBeenCalledTimes(2);
  expect(dictation().status).toBe("stopping");
});

test("the microphone stays off when the user left before the system's permission came", async () => {
  // Keeps the permission open until the test resolves it, so that the cancel falls in between.
  const { promise, resolve } = Promise.withResolvers<SpeechPermission>();
  askPermission.mockReturnValue(promise);
  const start = startVoiceInput("Hello");
  cancelVoiceInput();
  resolve("granted");
  await start;
  expect(recognise).not.toHaveBeenCalled();
  expect(analytics.track).not.toHaveBeenCalled();
});

test.each([
  { name: "refused", answer: async () => "refused" as const, error: /access is required/, remedy: null },
  { name: "closed", answer: async () => "refused for good" as const, error: /access is required/, remedy: "settings" },
  { name: "failing", answer: () => Promise.reject(new Error("No activity")), error: /Could not start/, remedy: null },
])("a $name permission ends dictation with a text that stays until it is dismissed", async (outcome) => {
  const { answer, error, remedy } = outcome;
  // Keeps the logged error of the failing case out of the test output.
  jest.spyOn(deviceLog, "error").mockImplementation();
  askPermission.mockImplementation(answer);
  await startVoiceInput("Hello");
  expect(dictation()).toMatchObject({ status: "idle", error: expect.stringMatching(error), remedy });
  // No timer may clear the error, however long the user waits.
  jest.advanceTimersByTime(60_000);
  expect(dictation().error).not.toBeNull();
  dismissVoiceError();
  expect(dictation().error).toBeNull();
});

// The first three codes are ordinary ways to end and give no error; the others do. In all five
// cases the unfinished words are kept.
test.each([
  { code: "no-speech", error: null },
  { code: "speech-timeout", error: null },
  { code: "aborted", error: null },
  { code: "network", error: "Connection lost. Check your internet and try again." },
  { code: "audio-capture", error: "Dictation failed." },
])("$code ends dictation and keeps the text", async ({ code, error }) => {
  await dictateBehind("");
  listener().onResult("Some words", false);
  listener().onEnd(code);
  expect(prompt).toBe("Some words");
  expect(dictation()).toMatchObject({ status: "idle", error });
});

test("an unknown kind of a language is tried once more as its plain kind", async () => {
  await dictateBehind("");
  expect(recognise.mock.lastCall?.[0]).toBe("en-GB");
  listener().onEnd("language-not-supported");
  expect(recognise.mock.lastCall?.[0]).toBe("en-US");
  expect(dictation().error).toBeNull();
  // The second try uses "en-US". When that is refused too, dictation ends with an error instead of
  // trying on.
  listener().onEnd("language-not-supported");
  expect(dictation()).toMatchObject({ status: "idle", error: "Dictation failed." });
});

test("a composer that closes keeps its text, and the next one starts without dictation", async () => {
  await dictateBehind("First");
  listener().onResult("chat", false);
  let next = "Second";
  // Binds a second composer while the first is still bound. What was heard goes to the first one,
  // and the late stop below must not write it into the second.
  const closeNext = bindVoiceInput((text) => {
    next = text;
  });
  expect(prompt).toBe("First chat");
  expect(recognition().abort).toHaveBeenCalled();
  expect(dictation().status).toBe("idle");
  stopVoiceInput();
  expect(next).toBe("Second");
  closeNext();
});

// The ends, -2 and 12, give 0 and 1. A volume of 5 lies halfway but gives 0.637 and not 0.5, so
// the scale isn't linear. The list keeps its 200 entries when a level is added, with the newest
// last.
test.each([
  { volume: 12, level: 1 },
  { volume: -2, level: 0 },
  { volume: 5, level: 0.637 },
])("a volume of $volume is drawn as $level", ({ volume, level }) => {
  addVoiceLevel(volume);
  expect(useVoiceLevels.getState().levels).toHaveLength(200);
  expect(useVoiceLevels.getState().levels.at(-1)).toBeCloseTo(level, 3);
});

const locale = (languageCode: string, region: string) => ({
  languageCode,
  languageTag: `${languageCode}-${region}`,
  regionCode: region,
  languageRegionCode: region,
});
// For English the region comes from the second locale, as the first one is German. For German no
// locale matches, so "US" is ignored and the plain "de-DE" is used.
test.each([
  { language: "en", devices: [locale("de", "AT"), locale("en", "AU")], tag: "en-AU" },
  { language: "de", devices: [locale("en", "US")], tag: "de-DE" },
] as const)("$language is heard as $tag", ({ language, devices, tag }) =>
  expect(speechLanguage(language, devices)).toBe(tag),
);
