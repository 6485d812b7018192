import { PROMPT_MAX_LENGTH } from "@/chat/composer/composer-layout";

/** A prompt that is longer already, by dictation for one, may stay so. */
export const promptLimit = (input: string): number => Math.max(PROMPT_MAX_LENGTH, input.length);

/** What a field takes: one character too many tells that something has to be cut. */
export const fieldLimit = (input: string): number => promptLimit(input) + 1;

/** Shortens what was typed or pasted into a prompt to the limit. What stands behind it stays whole. */
export function cutToLimit(before: string, after: string): string {
  const surplus = after.length - promptLimit(before);
  if (surplus <= 0) return after;
  let behind = 0;
  while (behind < before.length && before.at(-1 - behind) === after.at(-1 - behind)) behind += 1;
  const end = after.length - behind;
  return after.slice(0, end - surplus) + after.slice(end);
}
