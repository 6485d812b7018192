/*
 * Drives the real haptics and preferences with fake timers, while a mock records each haptic
 * instead of playing it. The time of the last haptic, the count of thinking pulses and the
 * reduced-motion flag live in the module and outlast a test, so the setup has to get the first two
 * out of the way.
 */
import { playHaptic } from "@/platform/device/haptics";

import { useChatPreferences } from "./chat-preferences";
import { createTurnHaptics, hapticEngage, hapticPress, hapticSelect, hapticTap, hapticThinkingPulse } from "./haptics";

/**
 * The callback that the haptics register when they are loaded. Calling it stands in for a change
 * of the device's setting.
 */
let mockReduceMotion: (isReduced: boolean) => void;
jest.mock("@/platform/device/haptics", () => ({ playHaptic: jest.fn(async () => {}) }));
jest.mock("@/platform/device/reduce-motion", () => ({
  watchReduceMotion: (onChange: (isReduced: boolean) => void) => {
    mockReduceMotion = onChange;
  },
}));

/** What was felt since the last look. */
function felt() {
  const constants = jest.mocked(playHaptic).mock.calls.map(([constant]) => constant);
  jest.mocked(playHaptic).mockClear();
  return constants;
}

const wait = (milliseconds: number) => jest.advanceTimersByTime(milliseconds);

let start = 0;

beforeEach(() => {
  // Long after what the test before has played.
  jest.useFakeTimers();
  // New fake timers start `performance.now()` from the beginning, so each test waits longer than
  // the one before: 10 s, 20 s, 30 s.
  wait((start += 10_000));
  useChatPreferences.setState(useChatPreferences.getInitialState());
  // Plays nothing and only resets the count of thinking pulses.
  createTurnHaptics().waiting();
  felt();
});

test("haptics keep 60 ms apart", () => {
  hapticSelect();
  wait(30);
  hapticSelect();
  expect(felt()).toEqual(["Clock_Tick"]);
  // Now 70 ms after the first haptic: the one dropped at 30 ms hasn't started the spacing again.
  wait(40);
  hapticPress();
  expect(felt()).toEqual(["Long_Press"]);
  // The spacing is measured with `performance.now()`, so a wall clock set back by an hour doesn't
  // silence anything.
  jest.setSystemTime(Date.now() - 3_600_000);
  wait(60);
  hapticTap();
  expect(felt()).toEqual(["Confirm"]);
});

test("engaging plays two haptics, each of them if haptics are on by then", () => {
  hapticEngage();
  wait(90);
  expect(felt()).toEqual(["Confirm", "Clock_Tick"]);

  wait(100);
  useChatPreferences.getState().setHaptics(false);
  hapticEngage();
  expect(felt()).toEqual([]);
  useChatPreferences.getState().setHaptics(true);
  wait(90);
  expect(felt()).toEqual(["Clock_Tick"]);
});

test("a finished answer plays its haptic whatever was played just before", () => {
  const turn = createTurnHaptics();
  turn.arrived();
  turn.arrived();
  wait(10);
  // Ignores the spacing but still counts as the last haptic, so the tap 30 ms later is dropped.
  turn.settled();
  wait(30);
  hapticTap();
  expect(felt()).toEqual(["Confirm", "Confirm"]);
});

test("an arrival too soon after another haptic is dropped for good", () => {
  const turn = createTurnHaptics();
  hapticSelect();
  // Uses up the one arrival of this turn although nothing is played.
  turn.arrived();
  wait(100);
  turn.arrived();
  expect(felt()).toEqual(["Clock_Tick"]);
});

const pulse = (...levels: number[]) =>
  levels.forEach((level) => {
    hapticThinkingPulse(level);
    wait(100);
  });

test("at most five thinking pulses are played until a turn changes its state", () => {
  const turn = createTurnHaptics();
  // Levels 0 to 2 have haptics of their own, and 3 falls back to "Clock_Tick". The sixth pulse is
  // over the limit.
  pulse(0, 1, 2, 1, 3, 0);
  expect(felt()).toEqual(["Virtual_Key", "Context_Click", "Long_Press", "Context_Click", "Clock_Tick"]);
  turn.failed();
  wait(100);
  pulse(0);
  expect(felt()).toEqual(["Reject", "Virtual_Key"]);
});

test("with reduced motion no pulses are played but they count, and touches still play theirs", () => {
  mockReduceMotion(true);
  // A pulse is counted before reduced motion is looked at, so these five use up the limit and the
  // one after them stays silent too.
  pulse(0, 1, 2, 1, 0);
  hapticTap();
  expect(felt()).toEqual(["Confirm"]);
  mockReduceMotion(false);
  pulse(0);
  expect(felt()).toEqual([]);
});

test("a cancelled turn plays nothing, but can still reset the count of pulses", () => {
  const turn = createTurnHaptics();
  turn.cancel();
  for (const moment of ["arrived", "settled", "stopped", "failed"] as const) {
    turn[moment]();
    wait(100);
  }
  expect(felt()).toEqual([]);
  pulse(0, 0, 0, 0, 0);
  turn.waiting();
  pulse(0);
  expect(felt()).toHaveLength(6);
});

test("switching off scroll on send switches auto-scroll off too, but switching it on doesn't switch that on", () => {
  const { setAutoScroll, setScrollOnSend } = useChatPreferences.getState();
  setAutoScroll(true);
  setScrollOnSend(false);
  expect(useChatPreferences.getState()).toMatchObject({ autoScroll: false, scrollOnSend: false });
  setScrollOnSend(true);
  expect(useChatPreferences.getState()).toMatchObject({ autoScroll: false, scrollOnSend: true });
});
