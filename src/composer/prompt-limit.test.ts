/*
 * Checks where a text that is too long gets cut and where the cursor ends up. Each case gives the
 * text before and after a change, and the expected result is one string with a bar at the cut, so
 * text and cursor are compared together.
 */
import { PROMPT_MAX_LENGTH } from "@/chat/composer/composer-layout";

import { cutToLimit } from "./prompt-limit";

/**
 * Exactly at the limit, so one more character is too many.
 */
const LONG = "x".repeat(PROMPT_MAX_LENGTH);
/**
 * One visible character made of three emoji and two joiners, eight UTF-16 units in all. A cut by
 * plain length could fall inside it.
 */
const FAMILY = "👨‍👩‍👧";

/** The cursor's place is marked with "|". */
test.each([
  { name: "what fits stays", before: "", after: LONG, cut: LONG },
  { name: "a long text loses its end", before: "", after: `${LONG}y`, cut: `${LONG}|` },
  { name: "one in the middle leaves what follows", before: "ab", after: `a${LONG}b`, cut: `a${LONG.slice(2)}|b` },
  {
    name: "the same text once more loses its end",
    before: `${LONG.slice(3)}yy`,
    after: `${LONG.slice(3)}yy`.repeat(2),
    cut: `${LONG.slice(3)}yyx|`,
  },
  { name: "an emoji is cut whole", before: "ab", after: `a${LONG.slice(6)}${FAMILY}b`, cut: `a${LONG.slice(6)}|b` },
  { name: "an emoji that follows stays whole", before: "a🇮🇹", after: `a${LONG}🇲🇹🇮🇹`, cut: `a${LONG.slice(5)}|🇮🇹` },
  { name: "a full prompt takes no more", before: LONG, after: `${LONG}y`, cut: `${LONG}|` },
  { name: "a longer one can be shortened", before: `${LONG}yyy`, after: `${LONG}yy`, cut: `${LONG}yy` },
])("$name", ({ before, after, cut }) => {
  const { text, cursor } = cutToLimit(before, after);
  // No cursor means that nothing was cut, so the text is compared without a bar.
  expect(cursor === undefined ? text : `${text.slice(0, cursor)}|${text.slice(cursor)}`).toBe(cut);
});
