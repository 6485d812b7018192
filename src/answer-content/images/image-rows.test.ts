/*
 * Checks the sizes from imageRows for full rows, capped heights and aspects outside the allowed
 * range.
 */
import { imageRows } from "./image-rows";

/**
 * Hundredths are enough to compare results such as 355 / 6 = 59.1666….
 */
const round = (value: number) => Math.round(value * 100) / 100;

// In a width of 361, two pictures share 361 - 6 = 355. Aspects 3 and 5 both count as 3, so the
// height is 355 / 6; an aspect of 0.2 counts as 0.4 and, at the highest 360, is 144 wide.
test.each([
  { name: "two squares", aspects: [1, 1], rows: [["177.5x177.5", "177.5x177.5"]] },
  { name: "three squares", aspects: [1, 1, 1], rows: [["177.5x177.5", "177.5x177.5"], ["360x360"]] },
  { name: "one wide picture", aspects: [16 / 9], rows: [["361x203.06"]] },
  { name: "a very high one", aspects: [0.2], rows: [["144x360"]] },
  { name: "two very wide ones", aspects: [3, 5], rows: [["177.5x59.17", "177.5x59.17"]] },
  { name: "a wide and a high one", aspects: [4 / 3, 3 / 4], rows: [["227.2x170.4", "127.8x170.4"]] },
  { name: "two squares in a wide window", width: 420, aspects: [1, 1], rows: [["207x207", "207x207"]] },
  { name: "none", aspects: [], rows: [] },
])("$name", ({ aspects, rows, width = 361 }) => {
  const sizes = imageRows(aspects, width);
  expect(sizes.map((row) => row.map((size) => `${round(size.width)}x${round(size.height)}`))).toEqual(rows);
});
