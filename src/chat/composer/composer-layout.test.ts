/*
 * Checks the composer's layout rules as pure functions, without rendering. Field reports are
 * folded one after another from the initial layout, because the result depends on the earlier
 * ones. The cases cover the line limit, the change between one row and two, and the overflow.
 */
import { type ComposerLayout, INITIAL_LAYOUT, maxFieldLines, withField, withMetrics } from "./composer-layout";

/**
 * The field's height at the initial line height of 22, plus 9 of padding above and below: 40 for
 * one line, 62 for two.
 */
const lines = (count: number) => 22 * count + 18;
/** The layout after these fields, each given as [lines, length]. */
const after = (...fields: [number, number][]): ComposerLayout =>
  fields.reduce((layout, [count, length]) => withField(layout, { height: lines(count), length }), INITIAL_LAYOUT);

// A quarter of the window less 18 of padding, in whole lines: 800 gives 182 / 22, so 8, capped at
// 5; 360 gives 72 / 22, so 3; 200 gives 32 / 22, so 1, raised to 2.
test.each([
  { windowHeight: 800, most: 5 },
  { windowHeight: 360, most: 3 },
  { windowHeight: 200, most: 2 },
])("a window $windowHeight high shows $most lines", ({ windowHeight, most }) =>
  expect(maxFieldLines({ line: 22, windowHeight })).toBe(most),
);

// With a fit of 30 and a margin of 4, two rows last while the length is above 26. In the wide
// letters case, 18 characters wrapped and then fit the wider row, so the fit drops to 17.
test.each([
  { name: "one line stays beside the buttons", fields: [[1, 30]], isExpanded: false, narrowFit: 30 },
  {
    name: "the second line takes a row of its own",
    fields: [
      [1, 30],
      [2, 31],
    ],
    isExpanded: true,
    narrowFit: 30,
  },
  {
    name: "an empty field never wraps, whatever its placeholder does",
    fields: [[2, 0]],
    isExpanded: false,
    narrowFit: 0,
  },
  {
    name: "two rows hold while the text is near the fit",
    fields: [
      [1, 30],
      [2, 31],
      [1, 27],
    ],
    isExpanded: true,
    narrowFit: 30,
  },
  {
    name: "and end once it is well below",
    fields: [
      [1, 30],
      [2, 31],
      [1, 26],
    ],
    isExpanded: false,
    narrowFit: 30,
  },
  {
    name: "emptying starts afresh",
    fields: [
      [1, 30],
      [2, 31],
      [1, 0],
    ],
    isExpanded: false,
    narrowFit: 0,
  },
  {
    name: "a line break in a short text keeps its two rows",
    fields: [
      [1, 30],
      [2, 10],
      [2, 10],
    ],
    isExpanded: true,
    narrowFit: 30,
  },
  {
    name: "so do wide letters, which fill the line sooner",
    fields: [
      [1, 30],
      [2, 18],
      [1, 18],
      [1, 18],
    ],
    isExpanded: true,
    narrowFit: 17,
  },
  {
    name: "deleting on one line keeps the longest fit",
    fields: [
      [1, 30],
      [1, 5],
    ],
    isExpanded: false,
    narrowFit: 30,
  },
] as { name: string; fields: [number, number][]; isExpanded: boolean; narrowFit: number }[])(
  "$name",
  ({ fields, isExpanded, narrowFit }) => expect(after(...fields)).toMatchObject({ isExpanded, narrowFit }),
);

test("the fifth line fills the field, and a lower window fills it sooner", () => {
  // Four lines are 106 high. The field is full from 4.8 lines, or 123.6, in the initial window,
  // but from 2.8 lines, or 79.6, in one 360 high.
  const four = after([1, 30], [4, 120]);
  expect(four.isOverflowing).toBe(false);
  expect(withField(four, { height: lines(5), length: 150 }).isOverflowing).toBe(true);
  expect(withMetrics(four, { windowHeight: 360 }).isOverflowing).toBe(true);
});
