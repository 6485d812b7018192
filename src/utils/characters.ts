/**
 * What people see as one character may be several: a flag is two letters, a family several people who are joined.
 * A pattern finds them, because phones have no `Intl.Segmenter`.
 */
const CHARACTER = /[\u{1F1E6}-\u{1F1FF}]{2}|[^](?:[\uFE0F\u20E3\u{1F3FB}-\u{1F3FF}\u{E0020}-\u{E007F}]|\u200D[^])*/gu;

export const splitCharacters = (text: string): string[] => text.match(CHARACTER) ?? [];

/** The beginning of a text, at most this long. Cuts no emoji in half. */
export function cutText(text: string, length: number): string {
  if (text.length <= length) return text;
  let cut = "";
  for (const character of splitCharacters(text)) {
    if (cut.length + character.length > length) break;
    cut += character;
  }
  return cut;
}
