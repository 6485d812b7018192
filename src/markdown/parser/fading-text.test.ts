/*
 * Runs the block parser and the fading marks together on a text that grows in three updates, as a
 * streaming answer does.
 */
import { createBlockParser } from "../block-parser";
import { createArrivalCounter, markFadingText } from "./fading-text";

test("only the characters of the last two updates fade in", () => {
  const parse = createBlockParser();
  const count = createArrivalCounter(0);
  // The lengths are 9, 13 and 16, so the last arrival is [3, 4]: "old" is newest, and "b" came
  // before it.
  const texts = ["One.\n\n- a", "One.\n\n- a **b", "One.\n\n- a **bold"];
  const [before, , after] = texts.map((text) => markFadingText(parse(text, true), count(text.length)));
  expect(after?.[0]).toBe(before?.[0]);
  expect(after?.[1]).toMatchObject({
    items: [
      {
        blocks: [
          {
            spans: [
              { text: "a " },
              {
                kind: "strong",
                spans: [
                  { kind: "fading", age: 1, text: "b" },
                  { kind: "fading", age: 0, text: "old" },
                ],
              },
            ],
          },
        ],
      },
    ],
  });
});
