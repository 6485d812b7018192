/** Inline code is short. Without a limit, a stray backtick would turn all text up to the next one into code. */
const LONGEST_CODE = 1000;

/** Backticks, or the beginning of a line that ends the paragraph, such as an empty line, a list item or a heading. */
const TICKS_OR_BLOCK = /`+|\n[ \t>]*(?:\n|(?:[-*+]|\d{1,9}[.)]|#{1,6})[ \t]|`{3}|~{3}|\||<[a-zA-Z/])/g;

/** Finds the end of inline code. `isOpen` means that there is none yet, but more text may bring it. */
export function findCodeEnd(text: string, start: number): { end?: number; isOpen: boolean } {
  const reach = text.slice(start, start + LONGEST_CODE);
  const ticks = /^`+/.exec(reach)![0];
  TICKS_OR_BLOCK.lastIndex = ticks.length;
  for (let match = TICKS_OR_BLOCK.exec(reach); match; match = TICKS_OR_BLOCK.exec(reach)) {
    if (match[0] === ticks) return { end: start + match.index + ticks.length, isOpen: false };
    if (match[0][0] === "\n") return { isOpen: false };
  }
  return { isOpen: reach.length < LONGEST_CODE };
}
