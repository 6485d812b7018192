import { PROMPT_MAX_LENGTH } from "@/chat/composer/composer-layout";
import { cutText, splitCharacters } from "@/utils/characters";

/** A prompt may already be longer than the limit, as dictation ignores it. Then it must not grow. */
const promptLimit = (input: string): number => Math.max(PROMPT_MAX_LENGTH, input.length);

/** `cutToLimit` must see that a text is too long, and the whole of the emoji at the limit. */
const ROOM = 100;

/** For a field's `maxLength`. */
export const fieldLimit = (input: string): number => promptLimit(input) + ROOM;

/**
 * Cuts the end of what was typed or pasted, not the end of the text, so that the prompt stays within the limit. `cursor`
 * is where it was cut.
 */
export function cutToLimit(before: string, after: string): { text: string; cursor?: number } {
  const limit = promptLimit(before);
  if (after.length <= limit) return { text: after };
  const [old, all] = [splitCharacters(before), splitCharacters(after)];
  let unchanged = 0;
  if (!after.startsWith(before))
    while (unchanged < old.length && old.at(-1 - unchanged) === all.at(-1 - unchanged)) unchanged += 1;
  const end = all.slice(all.length - unchanged).join("");
  const start = cutText(after.slice(0, after.length - end.length), limit - end.length);
  return { text: start + end, cursor: start.length };
}
