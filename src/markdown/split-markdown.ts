import { BlockReader } from "./parser/block-reader";
import { createIncrementalReader } from "./parser/incremental-lines";

const HEADING = /^ {0,3}#{1,6}(?:\s|$)/;
const QUOTE = /^\s*>/;

const isBlank = (line: string) => line.trim() === "";

/** Whether the text can be split at an empty line without a change of how both sides look. */
const canSplitBetween = (above: string, below: string) =>
  !HEADING.test(above) && !/^\s/.test(below) && !(QUOTE.test(above) && QUOTE.test(below));

/** A chunk's lines. `number` is that of its first item if the chunk continues a numbered list. */
type Chunk = { lines: string; number?: number };

type Progress = {
  reader: BlockReader;
  chunks: readonly string[];
  chunk: Chunk;
  /** The last line with text in the chunk. */
  above: string | null;
  /** The position of an empty line at which the chunk ends, if the next line with text allows it. */
  cut: number | null;
};

/** Writes the right number into the first item, so that a list counts on in the next chunk. */
const toText = ({ lines, number }: Chunk) => (number === undefined ? lines : lines.replace(/\d+/, String(number)));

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
  if (cut !== null && above !== null && canSplitBetween(above, line)) {
    const end = Math.max(0, cut - 1);
    beginChunk(progress, end, chunk.lines.indexOf("\n", cut) + 1, number);
  } else if (cut === null && isNextItem && start >= limit && !/^\s/.test(line)) {
    // The chunk keeps its last line break, by which `continuationOf` finds that the list continues.
    beginChunk(progress, start, start, number);
  }
  progress.cut = null;
  progress.above = line;
}

/**
 * Splits markdown into chunks of at least `limit` characters, at empty lines and between list items, so that the chunks
 * together look like the whole. When the text grows, all chunks but the last stay the same.
 */
export function createMarkdownSplitter(limit: number): (text: string) => string[] {
  const readLines = createIncrementalReader<Progress>({
    create: () => ({ reader: createReader(), chunks: [], chunk: { lines: "" }, above: null, cut: null }),
    fork: (progress) => ({ ...progress, reader: progress.reader.fork(), chunk: { ...progress.chunk } }),
    addLine: (progress, line) => addLine(progress, line, limit),
  });
  return (text) => {
    const { state: progress, lastLine } = readLines(text);
    addLine(progress, lastLine, limit);
    return [...progress.chunks, toText(progress.chunk).slice(0, -1)];
  };
}

export const splitMarkdown = (text: string, limit: number): string[] => createMarkdownSplitter(limit)(text);

/** What continues after the chunk above: the text, or the list that the chunk ends with. */
export function continuationOf(above: string | undefined): "text" | "list" | undefined {
  if (above === undefined) return undefined;
  return above.endsWith("\n") ? "list" : "text";
}
