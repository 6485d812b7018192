/*
 * Checks when the store publishes, on a fake clock with fake display frames. A helper plays timed
 * calls and records what subscribers see and at which millisecond, so each case is a small
 * timeline. The last two tests cover a changed system clock and disposal.
 */
import type { MessagePart } from "../parts/message-part";
import { createStreamingStore } from "./streaming-store";

const FRAME_MS = 10;
const START = 1_000_000;

beforeEach(() => {
  jest.useFakeTimers({ now: START });
  // A frame is a plain timeout of 10 ms here, so the fake clock drives it and the times are exact.
  global.requestAnimationFrame = (draw) => Number(setTimeout(draw, FRAME_MS));
  global.cancelAnimationFrame = (frame) => clearTimeout(frame);
});

/**
 * An empty text gives an empty list, which the store publishes at once.
 */
const parts = (text: string): MessagePart[] => (text ? [{ type: "text", text }] : []);

/** What subscribers get, and when, of lists set or flushed at given times. */
function publications(calls: [time: number, call: "set" | "flush", text: string][]) {
  const store = createStreamingStore();
  const seen: [number, string][] = [];
  store.subscribe(() => {
    const [part] = store.get();
    seen.push([Date.now() - START, part?.type === "text" ? part.text : ""]);
  });
  // All calls are scheduled up front; running the timers then mixes them with the store's own in
  // order of time.
  for (const [time, call, text] of calls) setTimeout(() => store[call](parts(text)), time);
  jest.runAllTimers();
  return seen;
}

// In the second case "a" is published at 10, so "b" waits until 55 and then for a frame, until 65.
// By then "c" has replaced it. At 200 the 45 ms are long over, so "d" needs only a frame.
test.each<{ name: string; calls: Parameters<typeof publications>[0]; seen: ReturnType<typeof publications> }>([
  { name: "the first list on the next frame", calls: [[0, "set", "a"]], seen: [[10, "a"]] },
  {
    name: "then the newest, 45 ms later",
    calls: [
      [0, "set", "a"],
      [15, "set", "b"],
      [30, "set", "c"],
      [200, "set", "d"],
    ],
    seen: [
      [10, "a"],
      [65, "c"],
      [210, "d"],
    ],
  },
  {
    name: "an empty list at once, and nothing of what it replaces",
    calls: [
      [0, "set", "a"],
      [5, "set", ""],
    ],
    seen: [[5, ""]],
  },
  {
    name: "a flushed list at once, and nothing after it",
    calls: [
      [0, "set", "a"],
      [15, "set", "b"],
      [20, "flush", "c"],
    ],
    seen: [
      [10, "a"],
      [20, "c"],
    ],
  },
])("publishes $name", ({ calls, seen }) => expect(publications(calls)).toEqual(seen));

test("goes on when the device's clock is put back", () => {
  const store = createStreamingStore();
  store.flush(parts("a"));
  // Measured by the system time, the wait would now be over an hour. The store uses
  // performance.now(), which this doesn't move, so "b" comes after 55 ms.
  jest.setSystemTime(START - 3_600_000);
  store.set(parts("b"));
  jest.advanceTimersByTime(100);
  expect(store.get()).toEqual(parts("b"));
});

test("a disposed store publishes nothing", () => {
  const store = createStreamingStore();
  const onPublished = jest.fn();
  store.subscribe(onPublished);
  store.set(parts("a"));
  store.dispose();
  // Would run the frame that set() requested, had dispose() not cancelled it.
  jest.runAllTimers();
  expect(store.get()).toEqual([]);
  expect(onPublished).not.toHaveBeenCalled();
});
