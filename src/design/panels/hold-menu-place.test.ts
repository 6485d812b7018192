/*
 * Checks the arithmetic that places a hold menu, without rendering: each case changes a few inputs
 * of one shared phone-sized space and names the results that matter to it.
 */
import { placeHoldMenu } from "./hold-menu-place";

/**
 * Three rows make 3 × 52 + 2 × 12 = 180 high; centred on the finger, the left edge is 195 − 240 /
 * 2 = 75.
 */
const space = {
  anchor: { x: 195, y: 100 },
  rowCount: 3,
  rowHeight: 52,
  width: 240,
  window: { width: 390, height: 800 },
  insets: { top: 0, right: 0, bottom: 0, left: 0 },
};

// With four rows at the bottom, top is 800 − 12 − 232 = 556. Eight rows are capped at 7 × 52 + 24
// = 388.
test.each([
  { name: "hangs under the finger", change: {}, place: { left: 75, top: 108, height: 180, scrolls: false } },
  { name: "is lifted at the bottom", change: { anchor: { x: 195, y: 780 }, rowCount: 4 }, place: { top: 556 } },
  { name: "keeps off the left edge", change: { anchor: { x: 30, y: 100 } }, place: { left: 12 } },
  { name: "keeps off the right edge", change: { anchor: { x: 360, y: 100 } }, place: { left: 138 } },
  { name: "scrolls from the eighth row on", change: { rowCount: 8 }, place: { height: 388, scrolls: true } },
  {
    name: "grows with the text",
    change: { rowHeight: 80, width: 480 },
    place: { left: 12, width: 366, height: 264, scrolls: false },
  },
  {
    name: "shrinks into a low window, clear of the system's bars",
    change: { window: { width: 800, height: 300 }, rowCount: 6, insets: { top: 24, right: 0, bottom: 16, left: 0 } },
    place: { top: 36, height: 236, scrolls: true },
  },
])("$name", ({ change, place }) => {
  expect(placeHoldMenu({ ...space, ...change })).toMatchObject(place);
});
