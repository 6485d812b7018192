import { highlight, type CodePiece, type OpenToken } from "./highlight";
import { keepLeftToRight } from "./left-to-right";

/** The lines of a group are one text view, which is coloured and rendered again only when one of them changes. */
const LINES_IN_GROUP = 25;

/** Every coloured word is a view of its own, and a phone would stand still for seconds. What follows stays plain. */
const COLORED_LINES = 500;
const COLORED_CHARACTERS = 40_000;

export type HighlightedLines = { source: string; pieces: CodePiece[]; openBefore: OpenToken; openAfter: OpenToken };

const isSameEnd = (a: OpenToken, b: OpenToken) => a?.close === b?.close && a?.color === b?.color;

/** Colours code that may grow. Groups of lines that haven't changed are reused from the previous call. */
export function createIncrementalHighlighter(): (code: string, language: string) => HighlightedLines[] {
  let lastGroups: HighlightedLines[] = [];
  let lastLanguage = "";

  return (code, language) => {
    const before = language === lastLanguage ? lastGroups : [];
    const lines = code.split("\n");
    const groups: HighlightedLines[] = [];
    let open: OpenToken = null;
    let length = 0;
    for (let start = 0; start < lines.length; start += LINES_IN_GROUP) {
      const group = lines.slice(start, start + LINES_IN_GROUP);
      const source = group.join("\n");
      length += source.length;
      const isColored = start < COLORED_LINES && length <= COLORED_CHARACTERS;
      const old = before[groups.length];
      if (old && old.source === source && isSameEnd(old.openBefore, open)) groups.push(old);
      else {
        const { pieces, open: openAfter } = highlight(group.map(keepLeftToRight), isColored ? language : "", open);
        groups.push({ source, pieces, openBefore: open, openAfter });
      }
      open = groups.at(-1)!.openAfter;
    }
    lastGroups = groups;
    lastLanguage = language;
    return groups;
  };
}
