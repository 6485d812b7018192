/** Code within a line is short. A single backtick that was lost must not take the rest of the text with it. */
const LONGEST = 1000;

/** Backticks, or the beginning of a line that ends the paragraph: a blank one, an item, a heading, a fence, a tag … */
const TICKS_OR_BLOCK = /`+|\n[ \t>]*(?:\n|(?:[-*+]|\d{1,9}[.)]|#{1,6})[ \t]|`{3}|~{3}|\||<[a-zA-Z/])/g;

/** Where the code ends that begins with the backticks at a place. It is open when more text may still close it. */
export function findCodeEnd(text: string, start: number): { end?: number; isOpen: boolean } {
  const reach = text.slice(start, start + LONGEST);
  const ticks = /^`+/.exec(reach)![0];
  TICKS_OR_BLOCK.lastIndex = ticks.length;
  for (let match = TICKS_OR_BLOCK.exec(reach); match; match = TICKS_OR_BLOCK.exec(reach)) {
    if (match[0] === ticks) return { end: start + match.index + ticks.length, isOpen: false };
    if (match[0][0] === "\n") return { isOpen: false };
  }
  return { isOpen: reach.length < LONGEST };
}
