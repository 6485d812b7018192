const SPACE = /^[\s\0]$/;
const PUNCTUATION = /^[\p{P}\p{S}]$/u;
/** Chinese, Japanese and Korean letters and punctuation. Text may have no spaces there. */
const CJK =
  /^[\u1100-\u11ff\u2e80-\ua4cf\ua960-\ua97f\uac00-\ud7ff\uf900-\ufaff\ufe30-\ufe4f\uff00-\uffee\u{16fe0}-\u{18dff}\u{1aff0}-\u{1b2ff}\u{1f200}-\u{1f2ff}\u{20000}-\u{3fffd}]$/u;
const VARIATION = /^[\ufe00-\ufe0f\u{e0100}-\u{e01ef}]$/u;

export type Neighbour = { isSpace: boolean; isPunctuation: boolean; isCjk: boolean; character: string };

function classify(character: string): Neighbour {
  const isSpace = character === "" || SPACE.test(character);
  return {
    isSpace,
    isPunctuation: !isSpace && PUNCTUATION.test(character),
    isCjk: !isSpace && CJK.test(character),
    character,
  };
}

export function characterBefore(text: string, index: number): Neighbour {
  const unit = text.charCodeAt(index - 1);
  const character =
    unit >= 0xdc00 && unit < 0xe000 ? text.slice(index - 2, index) : text.slice(Math.max(0, index - 1), index);
  // A variation selector is invisible: what counts is the character before it.
  return VARIATION.test(character) ? characterBefore(text, index - character.length) : classify(character);
}

export function characterAfter(text: string, index: number): Neighbour {
  const code = text.codePointAt(index);
  return classify(code === undefined ? "" : String.fromCodePoint(code));
}

/** Chinese and Japanese, where a joined line must not get a space. */
export const isWrittenWithoutSpaces = (character = ""): boolean =>
  /[\u2e80-\u312f\u3190-\ua4cf\uf900-\ufaff\uff00-\uffef]/.test(character);

/**
 * Removes the characters that write all text after them in one direction, letter by letter. No language needs them, and
 * an answer could use them to show a name or an amount backwards.
 */
export const withoutOverrides = (text: string): string => text.replace(/[\u202d\u202e]/g, "");
