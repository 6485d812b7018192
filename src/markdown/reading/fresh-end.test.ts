/*
 * Feeds three growing texts through one parser and one counter, and checks which characters come
 * out as fresh and at what age.
 */
import { createBlockParser } from "../blocks";
import { createArrivalCounter, markFreshEnd } from "./fresh-end";

test("only the end of the last block is fresh, by the last two updates", () => {
  const parse = createBlockParser();
  const count = createArrivalCounter(0);
  const texts = ["One.\n\n- a", "One.\n\n- a **b", "One.\n\n- a **bold"];
  // The middle result is dropped, but its update must be counted: it makes "b" one update older
  // than "old".
  const [before, , after] = texts.map((text) => markFreshEnd(parse(text, true), count(text.length)));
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
                  { kind: "fresh", age: 1, text: "b" },
                  { kind: "fresh", age: 0, text: "old" },
                ],
              },
            ],
          },
        ],
      },
    ],
  });
});
