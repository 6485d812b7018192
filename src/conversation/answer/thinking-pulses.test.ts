/*
 * Feeds clock readings to pulsesBetween pair by pair and checks the joined pulse levels.
 */
import { pulsesBetween } from "./thinking-pulses";

test.each([
  { name: "five pulses a sweep", clock: [0, 0.3, 0.45, 0.6, 0.7, 0.8, 0.98], felt: [0, 1, 2, 1, 0] },
  { name: "those that one frame jumps over, in order", clock: [0.25, 0.45], felt: [0, 1] },
  { name: "all again in the next sweep", clock: [0, 0.98, 0.02, 0.98], felt: [0, 1, 2, 1, 0, 0, 1, 2, 1, 0] },
  { name: "once where two texts look at the same frame", clock: [0.25, 0.3, 0.3], felt: [0] },
])("$name", ({ clock, felt }) => {
  // After slice(1), clock[frame] is the reading before now. A repeated 0.3 adds nothing, because
  // the range excludes its start.
  expect(clock.slice(1).flatMap((now, frame) => pulsesBetween(clock[frame] ?? 0, now))).toEqual(felt);
});
