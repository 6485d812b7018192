/*
 * Checks the arithmetic of the result cards: their width, the arrows, the offset after a press and
 * the scroll that brings a card into view.
 */
import { cardWidthIn, hasMoreAfter, hasMoreBefore, offsetToSee, pageFrom } from "./carousel";

// Three services in 700 share the 676 that two gaps of 12 leave; in 500 they would get under 159
// each, so the least width of 200 holds.
test.each([
  { kind: "services", count: 3, viewportWidth: 700, width: 676 / 3 },
  { kind: "services", count: 3, viewportWidth: 500, width: 200 },
  { kind: "services", count: 1, viewportWidth: 0, width: 200 },
  { kind: "products", count: 1, viewportWidth: 380, width: 164 },
] as const)("$count $kind in $viewportWidth points", ({ kind, count, viewportWidth, width }) => {
  expect(cardWidthIn(viewportWidth, kind, count)).toBeCloseTo(width);
});

/** Five products on a phone: the last begins at 704 and ends at 868. */
const carouselAt = (offset: number) => ({ offset, viewportWidth: 380, contentWidth: 868 });

// A page is 0.8 * 380 = 304, and the furthest offset is 868 - 380 = 488, which cuts short the
// press at 300.
test.each([
  { offset: 0, arrows: [false, true], pages: [0, 304] },
  { offset: 1, arrows: [false, true], pages: [0, 305] },
  { offset: 300, arrows: [true, true], pages: [0, 488] },
  { offset: 487.5, arrows: [true, false], pages: [183.5, 488] },
])("at $offset", ({ offset, arrows, pages }) => {
  const carousel = carouselAt(offset);
  expect([hasMoreBefore(carousel), hasMoreAfter(carousel)]).toEqual(arrows);
  expect([pageFrom(carousel, -1), pageFrom(carousel, 1)]).toEqual(pages);
});

// Cards begin 176 apart, so the one at index 2 covers 352 to 516 and passes the visible 380. The
// last would need 704 but stops at 488.
test.each([
  { name: "a card in view", offset: 0, index: 1, to: undefined },
  { name: "one that is cut off", offset: 0, index: 2, to: 352 },
  { name: "the last", offset: 0, index: 4, to: 488 },
  { name: "the first, from the end", offset: 488, index: 0, to: 0 },
])("scrolls to see $name", ({ offset, index, to }) => {
  expect(offsetToSee(carouselAt(offset), index, 164)).toBe(to);
});
