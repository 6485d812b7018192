import { PROMPT_MAX_LENGTH } from "@/chat/composer/composer-layout";

/** A prompt may already be longer than the limit, as dictation ignores it. Then it must not grow. */
const promptLimit = (input: string): number => Math.max(PROMPT_MAX_LENGTH, input.length);

/** For a field's `maxLength`: one more than the limit, because `cutToLimit` must see that the text is too long. */
export const fieldLimit = (input: string): number => promptLimit(input) + 1;

/** Cuts the end of what was typed or pasted, not the end of the text, so that the prompt stays within the limit. */
export function cutToLimit(before: string, after: string): string {
  const surplus = after.length - promptLimit(before);
  if (surplus <= 0) return after;
  let unchangedEnd = 0;
  while (unchangedEnd < before.length && before.at(-1 - unchangedEnd) === after.at(-1 - unchangedEnd))
    unchangedEnd += 1;
  const end = after.length - unchangedEnd;
  return after.slice(0, end - surplus) + after.slice(end);
}
