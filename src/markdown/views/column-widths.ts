import { plainText, type TableRow } from "../document";

const MIN_WIDTH = 48;
/** A longer text wraps, unless a single word needs more. */
const MAX_WIDTH = 240;
/** Keeps a word from breaking if the font is a little wider than estimated. */
const EXTRA = 4;
/** The last rows of a streaming table may still change. */
const OPEN_ROWS = 3;

/** Chinese, Japanese and Korean letters are wider, and a line may break at each of them. */
const SQUARE = /[\u1100-\u11ff\u2e80-\ud7af\uf900-\ufaff\uff00-\uff60]|[^\0-\uffff]/u;
const WORD_END = new RegExp(`\\s|${SQUARE.source}`, "u");

function widthOf(character: string): number {
  if (SQUARE.test(character)) return 2;
  if (/[MWmw%@]/.test(character)) return 1.6;
  return /\p{Lu}/u.test(character) ? 1.2 : 1;
}

type Letter = { width: number; endsWord: boolean };

/** A phone takes long for the patterns above, so each letter is looked at only once. */
const letters = new Map<string, Letter>();

function readLetter(character: string): Letter {
  const letter = letters.get(character) ?? { width: widthOf(character), endsWord: WORD_END.test(character) };
  letters.set(character, letter);
  return letter;
}

/** The widths of a text and of its longest word, in letters of average width. */
function measure(text: string): { whole: number; longestWord: number } {
  let [whole, word, longestWord] = [0, 0, 0];
  for (const character of text) {
    const { width, endsWord } = readLetter(character);
    whole += width;
    word = endsWord ? 0 : word + width;
    longestWord = Math.max(longestWord, word);
  }
  return { whole, longestWord };
}

type Widths = readonly number[];

function widen(widths: Widths, row: TableRow, characterWidth: number): Widths {
  return widths.map((width, column) => {
    const { whole, longestWord } = measure(plainText(row.cells[column] ?? []));
    const fitting = Math.min(whole * characterWidth, MAX_WIDTH);
    return Math.max(width, fitting, Math.min(longestWord, 30) * characterWidth + EXTRA);
  });
}

/**
 * Estimates the widths of a table's columns from the lengths of their texts. Measuring them would need another layout,
 * and a streaming table would jump with each row. Rows that can't change any more are only read once.
 */
export function createColumnWidths(): (
  header: TableRow,
  rows: readonly TableRow[],
  characterWidth: number,
  padding: number,
) => number[] {
  let known: { header: TableRow; characterWidth: number; count: number; last?: TableRow; widths: Widths } | undefined;
  return (header, rows, characterWidth, padding) => {
    const isKnown =
      known?.header === header && known.characterWidth === characterWidth && rows[known.count - 1] === known.last;
    if (!known || !isKnown) {
      const none = header.cells.map(() => 0);
      known = { header, characterWidth, count: 0, widths: widen(none, header, characterWidth) };
    }
    const settled = Math.max(known.count, rows.length - OPEN_ROWS);
    const widths = rows.slice(known.count, settled).reduce((all, row) => widen(all, row, characterWidth), known.widths);
    known = { header, characterWidth, count: settled, last: rows[settled - 1], widths };
    return rows
      .slice(settled)
      .reduce((all, row) => widen(all, row, characterWidth), widths)
      .map((width) => Math.ceil(Math.max(width, MIN_WIDTH - 2 * padding) + 2 * padding));
  };
}
