import { createColumnWidths } from "./column-widths";

// How wide the words of a header are, set in 16 points.
test.each([
  ["Moon", 43],
  ["Women", 58],
  ["Memory", 63],
  ["Common", 69],
  ["HTML", 43],
])("the column of %s is wide enough for the word", (word, width) => {
  const header = { cells: [[{ kind: "text", text: word } as const]] };
  expect(createColumnWidths()(header, [], 9.2, 0)[0]).toBeGreaterThanOrEqual(width);
});
