/*
 * Supplies one fixed Markdown text as the whole answer, whatever the prompt says, for scenarios
 * that differ in delivery rather than in content.
 */
import type { AnswerPart } from "./parts.ts";

export const everydayAnswer = (prompt: string): AnswerPart[] => [
  {
    type: "text",
    text: `Here is a short way to think about it.

1. **Say what a good result looks like.** One sentence is enough.
2. **Find the step that everything else waits for**, and begin there.
3. **Leave the rest for later.** Most of it gets easier once the first step is done.

If you tell me a little more about your situation, I can make this concrete.`,
  },
];
