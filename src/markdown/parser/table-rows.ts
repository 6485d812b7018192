import type { CellAlignment } from "../document";

/** A table with thousands of columns would need too many views for a phone. */
export const MOST_COLUMNS = 100;

/** Splits a row at its pipes, except escaped ones. */
export function splitRow(line: string): string[] {
  const pieces = line.trim().split("|");
  const cells: string[] = [];
  let cell = "";
  pieces.forEach((piece, index) => {
    const isEscaped = piece.endsWith("\\") && index < pieces.length - 1;
    cell += isEscaped ? `${piece.slice(0, -1)}|` : piece;
    if (isEscaped) return;
    cells.push(cell.trim());
    cell = "";
  });
  if (cells[0] === "" && pieces.length > 1) cells.shift();
  if (cells.at(-1) === "" && cells.length > 1) cells.pop();
  return cells;
}

/** Code and formulas in a row, but not two prices and what is between them. */
const ENCLOSED = /(?<!`)(`+)[^`]+\1(?!`)|\$(?!\s)[^$]+(?<!\s)\$(?![\p{L}\p{N}])/gu;

/**
 * Splits a row of a table with this many columns. Models forget to escape the pipes in code and formulas. So if a row
 * has too many cells, those pipes are part of the text.
 */
export function splitCells(row: string, columns: number): string[] {
  const cells = splitRow(row);
  if (cells.length <= columns) return cells;
  return splitRow(row.replace(ENCLOSED, (text) => text.replace(/\\?\|/g, "\\|"))).slice(0, columns);
}

/** Reads the line of dashes below a table's header. Returns null if it is none. */
export function readAlignments(line: string): CellAlignment[] | null {
  if (!/^[|:-]/.test(line) || !line.includes("|")) return null;
  const cells = splitRow(line);
  if (!cells.every((cell) => /^:?-+:?$/.test(cell))) return null;
  return cells.map((cell) => {
    if (!cell.endsWith(":")) return "left";
    return cell.startsWith(":") ? "center" : "right";
  });
}
