import { PROMPT_MAX_LENGTH } from "@/chat/composer/composer-layout";

import { cutToLimit } from "./prompt-limit";

const LONG = "x".repeat(PROMPT_MAX_LENGTH);

test.each([
  { name: "what fits stays", before: "", after: LONG, cut: LONG },
  { name: "a long text loses its end", before: "", after: `${LONG}y`, cut: LONG },
  { name: "one in the middle leaves what follows", before: "ab", after: `a${LONG}b`, cut: `a${LONG.slice(2)}b` },
  { name: "a full prompt takes no more", before: LONG, after: `${LONG}y`, cut: LONG },
  { name: "a longer one can be shortened", before: `${LONG}yyy`, after: `${LONG}yy`, cut: `${LONG}yy` },
])("$name", ({ before, after, cut }) => expect(cutToLimit(before, after)).toBe(cut));
