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
