/*
 * Feeds a fresh tap judge invented times and places and checks its verdicts, so no clock or screen
 * is involved. The first table puts one change before a tap at 1000, the second one tap before
 * another.
 */
import { createTapJudge } from "./hurried-taps";

const spot = (isConnected = true) => ({ isConnected, contains: (other: unknown) => other === here });
const here = spot();
const elsewhere = spot();
const gone = spot(false);

// Settling takes 350 ms: 1000 - 900 = 100 is too soon, and 1000 - 1200 is negative, so it is
// refused as well.
test.each([
  { name: "on what has been there for long", changed: 0, target: here, isMeant: true },
  { name: "on what has just appeared", changed: 900, target: here, isMeant: false },
  { name: "from before it appeared, heard of only now", changed: 1200, target: here, isMeant: false },
  { name: "on a button that has just changed its meaning", changed: 900, place: here, target: here, isMeant: false },
  { name: "beside that button", changed: 900, place: here, target: elsewhere, isMeant: true },
])("a tap $name", ({ changed, place, target, isMeant }) => {
  const judge = createTapJudge();
  judge.change(changed, place);
  expect(judge.isMeant({ target, x: 50, y: 50, time: 1000 })).toBe(isMeant);
});

// At x 55 the second tap is 5 away, within the reach of 40; at 150 it is 100 away. Time 1500 is
// 500 ms later, past the limit of 450.
test.each([
  { name: "that still lies there", first: here, x: 55, time: 1100, isMeant: true },
  { name: "that is gone", first: gone, x: 55, time: 1100, isMeant: false },
  { name: "that is gone, but far from it", first: gone, x: 150, time: 1100, isMeant: true },
  { name: "that is gone, but after a while", first: gone, x: 55, time: 1500, isMeant: true },
])("a second tap after one on something $name", ({ first, x, time, isMeant }) => {
  const judge = createTapJudge();
  // Only an accepted tap is remembered, and this one is, as nothing has changed yet.
  judge.isMeant({ target: first, x: 50, y: 50, time: 1000 });
  expect(judge.isMeant({ target: elsewhere, x, y: 50, time })).toBe(isMeant);
});
