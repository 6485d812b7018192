import { BlockReader } from "./parser/block-reader";
import { createIncrementalReader } from "./parser/incremental-lines";

const HEADING = /^ {0,3}#{1,6}(?:\s|$)/;
const QUOTE = /^\s*>/;

const isBlank = (line: string) => line.trim() === "";

/** Whether the markdown on both sides of a blank line reads the same without the other side. */
const mayPart = (above: string, below: string) =>
  !HEADING.test(above) && !/^\s/.test(below) && !(QUOTE.test(above) && QUOTE.test(below));

/** A piece of markdown, and the number of the item that it begins with if it goes on with a list. */
type Piece = { lines: string; number?: number };

type Progress = {
  reader: BlockReader;
  chunks: readonly string[];
  chunk: Piece;
  /** The last line with text in the chunk. */
  above: string | null;
  /** Where the chunk ends if the next line with text allows it: at a blank line. */
  cut: number | null;
};

/** A list goes on counting in the next chunk, whatever its items are numbered. */
const toText = ({ lines, number }: Piece) => (number === undefined ? lines : lines.replace(/\d+/, String(number)));

const createReader = () => new BlockReader({ isOutline: true });

function beginChunk(progress: Progress, end: number, next: number, number: number | undefined): void {
  const { lines, number: before } = progress.chunk;
  const chunk = { lines: lines.slice(next), number };
  const chunks = [...progress.chunks, toText({ lines: lines.slice(0, end), number: before })];
  const reader = createReader();
  toText(chunk)
    .split("\n")
    .slice(0, -1)
    .forEach((line) => reader.addLine(line));
  Object.assign(progress, { reader, chunks, chunk, above: null, cut: null });
}

function addLine(progress: Progress, line: string, limit: number): void {
  const { reader, chunk, above, cut } = progress;
  const start = chunk.lines.length;
  const list = reader.openList;
  const itemCount = list?.itemCount;
  reader.addLine(line);
  chunk.lines += `${line}\n`;

  if (isBlank(line)) {
    const { openLeaf } = reader;
    const isWhole = openLeaf === null || (openLeaf.kind === "code" && !openLeaf.fence);
    if (cut === null && above !== null && isWhole && chunk.lines.length >= limit) progress.cut = start;
    return;
  }
  const isNextItem = list !== undefined && list === reader.openList && list.itemCount !== itemCount;
  const number = isNextItem && list.firstNumber !== undefined ? list.firstNumber + list.itemCount - 1 : undefined;
  if (cut !== null && above !== null && mayPart(above, line)) {
    const end = Math.max(0, cut - 1);
    beginChunk(progress, end, chunk.lines.indexOf("\n", cut) + 1, number);
  } else if (cut === null && isNextItem && start >= limit && !/^\s/.test(line)) {
    // The line break at the chunk's end says that the list goes on right below.
    beginChunk(progress, start, start, number);
  }
  progress.cut = null;
  progress.above = line;
}

/**
 * Cuts markdown into chunks that reach the limit, at blank lines and between the items of a list, where it stays intact
 * on both sides. The text may grow from time to time: its chunks stay the same.
 */
export function createMarkdownSplitter(limit: number): (text: string) => string[] {
  const follow = createIncrementalReader<Progress>({
    create: () => ({ reader: createReader(), chunks: [], chunk: { lines: "" }, above: null, cut: null }),
    branch: (progress) => ({ ...progress, reader: progress.reader.branch(), chunk: { ...progress.chunk } }),
    addLine: (progress, line) => addLine(progress, line, limit),
  });
  return (text) => {
    const { end, rest } = follow(text);
    addLine(end, rest, limit);
    return [...end.chunks, toText(end.chunk).slice(0, -1)];
  };
}

export const splitMarkdown = (text: string, limit: number): string[] => createMarkdownSplitter(limit)(text);

/** What goes on below a chunk: the text, or the very list that the chunk ends with. */
export function goesOnFrom(above: string | undefined): "text" | "list" | undefined {
  if (above === undefined) return undefined;
  return above.endsWith("\n") ? "list" : "text";
}
