import { computingTime } from "@/utils/test-support";

import { formatCitations } from "./format-citations";

const sources = ["one", "two", "three"];

test.each([
  [
    "Paris is the capital [citation: 1].",
    "Paris is the capital.[\u00a0[1]\u2005](cite:1)",
    "Paris is the capital. [1]",
  ],
  ["A [citation: 1, 2] b", "A[\u00a0[1]\u2005](cite:1)[\u00a0[2]\u2005](cite:2) b", "A [1] [2] b"],
  ["A [citation: 1, 2].", "A.[\u00a0[1]\u2005](cite:1)[\u00a0[2]\u2005](cite:2)", "A. [1] [2]"],
  ["A [citation: 1][b](https://c.d)", "A[\u00a0[1]\u2005](cite:1)[b](https://c.d)", "A [1][b](https://c.d)"],
  ["A [citation: 3:5] b", "A[\u00a0[3]\u2005](cite:3) b", "A [3] b"],
  ["A [citation: x, 2]", "A[\u00a0[2]\u2005](cite:2)", "A [2]"],
  ["A [citation: 7]", "A [7]", "A [7]"],
  ["Tail [citation: 1", "Tail ", "Tail "],
  ['X <sup data-citation="2">[1]</sup>, y', "X,[\u00a0[1]\u2005](cite:2) y", "X, [1] y"],
  ["10<sup>6</sup>, 5<sup>th</sup>, H<sub>2</sub>O", "10<sup>6</sup>, 5<sup>th</sup>, H<sub>2</sub>O", "10⁶, 5th, H₂O"],
  ["e<sup>-x</sup> > 2<sup>n/2</sup>, <sup> x", "e<sup>-x</sup> > 2<sup>n/2</sup>,  x", "e⁻ˣ > 2^(n/2),  x"],
  ["The marker `[citation:` is text", "The marker `[citation:` is text", "The marker `[citation:` is text"],
  ["A lost ` tick [citation: 1]", "A lost ` tick[\u00a0[1]\u2005](cite:1)", "A lost ` tick [1]"],
  [
    "A `List<Supplier> [citation: 1]` stays",
    "A `List<Supplier> [citation: 1]` stays",
    "A `List<Supplier> [citation: 1]` stays",
  ],
  [
    "One ` tick\n\n[citation: 1] and ` two",
    "One ` tick\n\n[\u00a0[1]\u2005](cite:1) and ` two",
    "One ` tick\n\n [1] and ` two",
  ],
  ["a\n\n    10<sup>6</sup>", "a\n\n    10<sup>6</sup>", "a\n\n    10<sup>6</sup>"],
  ["- ```\n  10<sup>6</sup>\n  ```", "- ```\n  10<sup>6</sup>\n  ```", "- ```\n  10<sup>6</sup>\n  ```"],
  [
    "```xml\n<support><sup>2</sup>\n```\n<support> x",
    "```xml\n<support><sup>2</sup>\n```\n<support> x",
    "```xml\n<support><sup>2</sup>\n```\n<support> x",
  ],
])("%s", (text, drawn, copied) => {
  expect(formatCitations(text, { sources })).toBe(drawn);
  expect(formatCitations(text)).toBe(copied);
});

test("no part of a citation shows while it arrives", () => {
  const text = 'A [citation: 1] and <sup data-citation="2">[2]</sup> end';
  for (let length = 1; length <= text.length; length++) {
    const shown = formatCitations(text.slice(0, length), { sources, isStreaming: true });
    expect(shown.replace(/\[\u00a0\[\d\]\u2005\]\(cite:\d\)/g, "")).toMatch(/^A?( (a(n(d( (e(n(d)?)?)?)?)?)?)?)?$/);
  }
});

test("takes linear time for text full of openings", () => {
  const pieces = ["[citation: ", "<sup data-citation=", "` ``", "<sup "];
  expect(computingTime(() => pieces.forEach((piece) => formatCitations(piece.repeat(10_000))))).toBeLessThan(1000);
});
