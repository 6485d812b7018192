import { plainText, type Span, type TableRow } from "../document";

const NARROWEST = 48;
const WIDEST = 240;

/** Letters that are as wide as they are high count twice. */
function lengthOf(text: string): number {
  let length = 0;
  for (const character of text)
    length += /[\u1100-\u11ff\u2e80-\ud7af\uf900-\ufaff\uff00-\uff60]|[^\0-\uffff]/u.test(character) ? 2 : 1;
  return length;
}

function longestWord(text: string): number {
  return text.split(/\s+/).reduce((longest, word) => Math.max(longest, word.length), 0);
}

/**
 * The widths that a table's columns need, from the lengths of their texts: measuring them would take a layout of its
 * own, and a table that grows by a row would jump.
 */
export function columnWidths(rows: readonly TableRow[], characterWidth: number, padding: number): number[] {
  const columns = rows[0]?.cells.length ?? 0;
  return Array.from({ length: columns }, (_, column) => {
    const needed = rows.reduce((widest, row) => {
      const spans: Span[] = row.cells[column] ?? [];
      const text = plainText(spans);
      const fitting = Math.min(lengthOf(text) * characterWidth, WIDEST);
      return Math.max(widest, fitting, Math.min(longestWord(text), 30) * characterWidth);
    }, 0);
    return Math.ceil(Math.max(needed, NARROWEST - 2 * padding) + 2 * padding);
  });
}
