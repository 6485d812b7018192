/*
 * Replays a list of clock values through beatsPassed for two watchers that share one lastBeat, and
 * compares the levels that come out with the expected list, so a pulse that both watchers played
 * would fail its case.
 */
import { beatsPassed, NO_BEAT } from "./shimmer-pulses";

/** What two watchers feel while the clock shows these values. */
function feel(clock: number[]): number[] {
  let lastBeat = NO_BEAT;
  return clock.flatMap((now, frame) =>
    ["one", "two"].flatMap(() => {
      // The first frame has no value before it, so null goes in and [0.9] gives no pulse.
      const passed = beatsPassed(now, clock[frame - 1] ?? null, lastBeat);
      lastBeat = passed.lastBeat;
      return passed.levels;
    }),
  );
}

test.each([
  { name: "five pulses a sweep", clock: [0, 0.3, 0.45, 0.6, 0.7, 0.8, 0.98], felt: [0, 1, 2, 1, 0] },
  { name: "those that one frame jumps over, in order", clock: [0.25, 0.45], felt: [0, 1] },
  { name: "all again in the next sweep", clock: [0, 0.98, 0.02, 0.98], felt: [0, 1, 2, 1, 0, 0, 1, 2, 1, 0] },
  { name: "nothing in the first frame", clock: [0.9], felt: [] },
])("$name", ({ clock, felt }) => {
  expect(feel(clock)).toEqual(felt);
});
