/*
 * Tests that cutting markdown into chunks does not change how it reads. A table of small cases
 * fixes where cuts may fall. Generated texts are then parsed whole and chunk by chunk, and the
 * pieces compared. The last tests cover a splitter fed with a growing text and a long list whose
 * numbers must go on.
 */
import { createRandom } from "@/utils/test-support";

import { createBlockParser } from "./block-parser";
import type { Block } from "./document";
import { createMarkdownSplitter, splitMarkdown } from "./split-markdown";
import { generateText } from "./test-support/generated-text";

/**
 * A new parser for each call, so that no chunk profits from what was read before it.
 */
const read = (markdown: string) => createBlockParser()(markdown, false);

/** Each item of a list by itself, since a list may go on in the next chunk. */
const piecesOf = (blocks: readonly Block[]): object[] =>
  blocks.flatMap((block): object[] => {
    if (block.kind !== "list") return [block];
    const { firstNumber } = block;
    // The sixth item gets number 6 either way: as index 5 of a list from 1, or as index 0 of a
    // chunk that starts at 6.
    return block.items.map(({ isDone, blocks: held }, index) => ({
      number: firstNumber === undefined ? undefined : firstNumber + index,
      isDone,
      held,
    }));
  });

describe("markdown is split only where both sides still look the same", () => {
  // Each row holds a name, the text, the limit and the chunks. The limit is no maximum: "##
  // aa\n\nbb" stays whole at 2. The two line breaks at a cut belong to neither chunk.
  test.each([
    ["at an empty line once the chunk is long enough", "aaaa\n\nbbbb\n\ncc", 5, ["aaaa", "bbbb", "cc"]],
    ["at the first of two empty lines", "aaaa\n\n\nbb", 5, ["aaaa", "\nbb"]],
    ["not below a heading", "## aa\n\nbb", 2, ["## aa\n\nbb"]],
    ["not above an indented line", "- aa\n\n\tbb", 2, ["- aa\n\n\tbb"]],
    ["not between two quotes", "> aa\n\n> bb", 2, ["> aa\n\n> bb"]],
    ["between a quote and a plain line", "> aa\n\nbb", 2, ["> aa", "bb"]],
    ["not within code", "~~~~\na\n\n~~~\n\n````\n\nb\n~~~~~ \n\nc", 2, ["~~~~\na\n\n~~~\n\n````\n\nb\n~~~~~ ", "c"]],
    ["not within a formula", "$$\na\n\nb\n$$\n\nc", 2, ["$$\na\n\nb\n$$", "c"]],
    ["beside a formula on one line", "$$a$$\n\nb", 2, ["$$a$$", "b"]],
    ["never at its end", "aaaa\n\n", 2, ["aaaa\n\n"]],
    ["an empty text stays one chunk", "", 2, [""]],
  ])("%s", (_name, markdown, limit, chunks) => expect(splitMarkdown(markdown, limit)).toEqual(chunks));
});

test("chunks look like the whole text", () => {
  const random = createRandom(3);
  let cuts = 0;
  for (let round = 0; round < 1500; round++) {
    const text = `${generateText(random)}\n\n${generateText(random)}`;
    // A link definition counts for the whole text, but a chunk read alone would not know it.
    if (text.includes("]:")) continue;
    const chunks = splitMarkdown(text, 10 + random(30));
    cuts += chunks.length - 1;
    expect({ text, chunks, pieces: chunks.flatMap((chunk) => piecesOf(read(chunk))) }).toEqual({
      text,
      chunks,
      pieces: piecesOf(read(text)),
    });
  }
  // An uncut text equals itself, so without enough cuts the test would prove nothing.
  expect(cuts).toBeGreaterThan(300);
});

test("a text is split the same in pieces as at once", () => {
  const random = createRandom(5);
  for (let round = 0; round < 300; round++) {
    const text = generateText(random);
    const cut = createMarkdownSplitter(12);
    // Each step adds at least one character. The results for these beginnings are ignored; only
    // the splitter's state matters.
    for (let length = 0; length < text.length; length += 1 + random(9)) cut(text.slice(0, length));
    expect(cut(text)).toEqual(splitMarkdown(text, 12));
  }
});

test("a list without empty lines is split between its items, and its numbers continue", () => {
  const items = Array.from({ length: 12 }, () => "1. item\n").join("");
  // Five items of eight characters fill the limit of 40. The second chunk has to open with 6,
  // while the numbers after it can stay, since a list counts on from its first.
  expect(splitMarkdown(items, 40).slice(0, 2)).toEqual(["1. item\n".repeat(5), "6. item\n" + "1. item\n".repeat(4)]);
});
