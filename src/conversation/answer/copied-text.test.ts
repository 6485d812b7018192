import { cpuTime } from "@/utils/test-support";

import { copiedText } from "./copied-text";

test.each([
  ["Paris is the capital [citation: 1].", "Paris is the capital. [1]"],
  ["A [citation: 1, 2] b", "A [1] [2] b"],
  ["A [citation: 1][b](https://c.d)", "A [1][b](https://c.d)"],
  ["Tail [citation: 1", "Tail"],
  ['X <sup data-citation="2">[1]</sup>, y', "X, [1] y"],
  ["10<sup>6</sup>, 5<sup>th</sup>, H<sub>2</sub>O", "10⁶, 5th, H₂O"],
  ["e<sup>-x</sup> > 2<sup>n/2</sup>, <sup> x", "e⁻ˣ > 2^(n/2),  x"],
  ["A lost ` tick [citation: 1]", "A lost ` tick [1]"],
  ["One ` tick\n\n[citation: 1] and ` two", "One ` tick\n\n [1] and ` two"],
])("%s", (text, copied) => expect(copiedText(text)).toBe(copied));

test.each([
  "The marker `[citation:` is text",
  "A `List<Supplier> [citation: 1]` stays",
  "a\n\n    10<sup>6</sup>",
  "- ```\n  10<sup>6</sup>\n  ```",
  "```xml\n<support><sup>2</sup>\n```\n<support> x",
])("the code in %j stays as it is", (text) => expect(copiedText(text)).toBe(text));

test("takes linear time for text full of openings", () => {
  const pieces = ["[citation: ", "<sup data-citation=", "` ``", "<sup ", "          "];
  expect(cpuTime(() => pieces.forEach((piece) => copiedText(`${piece.repeat(10_000)}<sup>`)))).toBeLessThan(1000);
});
