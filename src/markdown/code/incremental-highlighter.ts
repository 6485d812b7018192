import { keepLeftToRight } from "./left-to-right";
import { highlight, type CodePiece, type OpenToken } from "./highlight";

/** So many lines make one text, which is coloured and drawn anew only when one of them changes. */
const LINES_IN_GROUP = 30;

export type HighlightedLines = { source: string; pieces: CodePiece[]; openBefore: OpenToken; openAfter: OpenToken };

const isSameEnd = (a: OpenToken, b: OpenToken) => a?.close === b?.close && a?.color === b?.color;

/** Colours code that may grow: groups of lines that stay the same are taken over from the time before. */
export function createIncrementalHighlighter(): (code: string, language: string) => HighlightedLines[] {
  let painted: HighlightedLines[] = [];
  let paintedLanguage = "";

  return (code, language) => {
    const before = language === paintedLanguage ? painted : [];
    const lines = code.split("\n");
    const groups: HighlightedLines[] = [];
    let open: OpenToken = null;
    for (let start = 0; start < lines.length; start += LINES_IN_GROUP) {
      const group = lines.slice(start, start + LINES_IN_GROUP);
      const source = group.join("\n");
      const old = before[groups.length];
      if (old && old.source === source && isSameEnd(old.openBefore, open)) groups.push(old);
      else {
        const { pieces, open: openAfter } = highlight(group.map(keepLeftToRight), language, open);
        groups.push({ source, pieces, openBefore: open, openAfter });
      }
      open = groups.at(-1)!.openAfter;
    }
    painted = groups;
    paintedLanguage = language;
    return groups;
  };
}
