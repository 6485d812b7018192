/*
 * Checks the numbers behind the picture viewer's gestures with plain calls and no views: the
 * fitted size, the limits of offset and scale, and when a drag closes the viewer. Offsets count
 * from the centre of the window, so 0 is centred.
 */
import { clampOffset, dismissProgress, doubleTapOffset, fitSize, isDismissed, pinchedScale } from "./zoom";

const WINDOW = { width: 400, height: 800 };
const SQUARE = fitSize(1, WINDOW);
const WIDE = fitSize(2, WINDOW);

test("a picture fits the window whole", () => {
  expect(WIDE).toEqual({ width: 400, height: 200 });
  expect(fitSize(0.25, WINDOW)).toEqual({ width: 200, height: 800 });
});

test.each([
  { name: "stops at its edge", to: { x: 900, y: 0 }, offset: { x: 300, y: 0 } },
  { name: "stops at its other edge", to: { x: -301, y: 0 }, offset: { x: -300, y: 0 } },
  { name: "stays centred where it is smaller than the window", to: { x: 10, y: 50 }, offset: { x: 10, y: 0 } },
])("a zoomed picture $name", ({ to, offset }) => {
  // At 2.5 the wide picture measures 1000 by 500, which leaves (1000 - 400) / 2 = 300 points of
  // play to either side and none up or down.
  const { x, y } = clampOffset(to, 2.5, WIDE, WINDOW);
  expect([x, y + 0]).toEqual([offset.x, offset.y]);
});

test.each([
  { tapped: { x: 100, y: 400 }, offset: { x: 150, y: 0 } },
  { tapped: { x: 0, y: 300 }, offset: { x: 300, y: 100 } },
])("a double tap at $tapped keeps that point in its place, as far as the edges let it", ({ tapped, offset }) => {
  // For the second tap, y asks for (400 - 300) * 1.5 = 150, but a square of 1000 in a window 800
  // high allows 100.
  expect(doubleTapOffset(tapped, SQUARE, WINDOW)).toEqual(offset);
});

test.each([
  [1, 0.6, 0.8],
  [1, 7, 5],
  [2.5, 1.2, 3],
])("from a scale of %d a pinch of %d leads to %d", (before, pinch, after) =>
  expect(pinchedScale(before, pinch)).toBeCloseTo(after),
);

// The limits are 120 points or a velocity of 900, whatever the direction.
test.each([
  { distance: 100, velocity: 0, isGone: false },
  { distance: -130, velocity: 0, isGone: true },
  { distance: 50, velocity: 1000, isGone: true },
])("a drag of $distance at $velocity", ({ distance, velocity, isGone }) =>
  expect(isDismissed(distance, velocity)).toBe(isGone),
);

test("a drag of 200 is half-way to closing", () => expect(dismissProgress(-200)).toBe(0.5));
