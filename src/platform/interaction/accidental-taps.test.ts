/*
 * Checks the tap filter with made-up views and times in milliseconds. The first two tables make a
 * new filter for each case, while the last test goes through the module's own filter and its
 * memory of the last opened link, so the order of its calls matters.
 */
import { createTapFilter, isOpenedTwice, isTapIntended } from "./accidental-taps";

/**
 * Each view contains only `button`, which is read when `contains` is called and may therefore be
 * declared later.
 */
const view = (isConnected = true) => ({ isConnected, contains: (other: unknown) => other === button });
const button = view();
const other = view();
const removed = view(false);

// Each tap comes at 1000. A change at 900 is 100 ms old, below the limit of 350, and one at 1200
// gives -200, which is below it too.
test.each([
  { name: "on something shown for long", changed: 0, target: button, isIntended: true },
  { name: "on something that has just appeared", changed: 900, target: button, isIntended: false },
  { name: "made before something appeared, but reported after", changed: 1200, target: button, isIntended: false },
  { name: "on a button that has just changed", changed: 900, area: button, target: button, isIntended: false },
  { name: "beside that button", changed: 900, area: button, target: other, isIntended: true },
])("a tap $name", ({ changed, area, target, isIntended }) => {
  const filter = createTapFilter();
  filter.contentChanged(changed, area);
  expect(filter.isIntended({ target, x: 50, y: 50, time: 1000 })).toBe(isIntended);
});

// The first tap is at (50, 50) and time 1000. Only a second one less than 40 away and less than
// 450 ms later is refused, so x 150 or time 1500 passes.
test.each([
  { name: "that is still there", first: button, x: 55, time: 1100, isIntended: true },
  { name: "that was removed", first: removed, x: 55, time: 1100, isIntended: false },
  { name: "that was removed, but far from it", first: removed, x: 150, time: 1100, isIntended: true },
  { name: "that was removed, but later", first: removed, x: 55, time: 1500, isIntended: true },
])("a second tap after one on something $name", ({ first, x, time, isIntended }) => {
  const filter = createTapFilter();
  filter.isIntended({ target: first, x: 50, y: 50, time: 1000 });
  expect(filter.isIntended({ target: other, x, y: 50, time })).toBe(isIntended);
});

test("a link opens once for a double tap, however late the second tap is handled", () => {
  const now = jest.spyOn(performance, "now");
  const isOpened = (tappedAt: number, handledAt: number) => {
    isTapIntended(button, 50, 50, tappedAt);
    now.mockReturnValue(handledAt);
    return !isOpenedTwice("https://example.org");
  };
  expect(isOpened(1000, 1010)).toBe(true);
  // The taps are 150 ms apart, which counts as a double tap although the handling came 1390 ms
  // later.
  expect(isOpened(1150, 2400)).toBe(false);
  // Handled only 10 ms after the previous one, but tapped 1300 ms after the tap that opened the
  // link.
  expect(isOpened(2300, 2410)).toBe(true);
});
