import { isVisible, type Block, type TableRow } from "../document";
import type { TextReader } from "./long-paragraphs";
import type { SpanOptions } from "./read-spans";
import { MOST_COLUMNS } from "./table-rows";

const TABLE = /(<table(?=[\s>])[^]*?(?:<\/table\s*>|$))/i;
const ROW = /<tr(?=[\s>])/i;
const CELL = /<t[hd](?:\s[^<>]*)?>/i;
const CELL_END = /<\/t[hdr]/i;

/** Reads a block of HTML as tables and the paragraphs around them. */
export function readHtml(html: string, options: SpanOptions, readText: TextReader): Block[] {
  const read = (text: string) => readText(text, { ...options, isHtml: true, joinsLines: true });
  const readRow = (row: string): TableRow => {
    const cells = row.split(CELL, MOST_COLUMNS + 1).slice(1);
    return { cells: cells.map((cell) => read(cell.split(CELL_END, 1)[0]!.trim())) };
  };
  return html.split(TABLE).flatMap((piece, index): Block[] => {
    const rows = index % 2 === 1 ? piece.split(ROW).slice(1).map(readRow) : [];
    const columns = Math.max(0, ...rows.map(({ cells }) => cells.length));
    if (columns > 0) {
      // A title above several columns is a single cell, but the widths are found by the cells of the header.
      const cells = Array.from({ length: columns }, (_none, column) => rows[0]!.cells[column] ?? []);
      return [{ kind: "table", alignments: cells.map(() => "left"), header: { cells }, rows: rows.slice(1) }];
    }
    const spans = read(piece.trim());
    return spans.some(isVisible) ? [{ kind: "paragraph", spans }] : [];
  });
}
