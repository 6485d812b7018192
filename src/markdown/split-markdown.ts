import { BlockReader } from "./parser/block-reader";
import { createIncrementalReader } from "./parser/incremental-lines";

const HEADING = /^ {0,3}#{1,6}(?:\s|$)/;
const QUOTE = /^\s*>/;

const isBlank = (line: string) => line.trim() === "";

/** Whether the text can be split at an empty line between these lines, and both sides still look the same. */
const canSplitBetween = (above: string, below: string) =>
  !HEADING.test(above) && !/^\s/.test(below) && !(QUOTE.test(above) && QUOTE.test(below));

/** A chunk's lines. `number` is that of its first item if the chunk continues a numbered list. */
type Chunk = { lines: string; number?: number };

type SplitState = {
  reader: BlockReader;
  chunks: readonly string[];
  chunk: Chunk;
  /** The last line with text in the chunk. */
  lastTextLine: string | null;
  /** The position of an empty line at which the chunk ends, if the next line with text allows it. */
  splitPosition: number | null;
};

/** Writes the right number into the first item, so that a list counts on in the next chunk. */
const toText = ({ lines, number }: Chunk) => (number === undefined ? lines : lines.replace(/\d+/, String(number)));

const createReader = () => new BlockReader({ isOutline: true });

function beginChunk(state: SplitState, end: number, next: number, number: number | undefined): void {
  const { lines, number: before } = state.chunk;
  const chunk = { lines: lines.slice(next), number };
  const chunks = [...state.chunks, toText({ lines: lines.slice(0, end), number: before })];
  const reader = createReader();
  toText(chunk)
    .split("\n")
    .slice(0, -1)
    .forEach((line) => reader.addLine(line));
  Object.assign(state, { reader, chunks, chunk, lastTextLine: null, splitPosition: null });
}

function addLine(state: SplitState, line: string, limit: number): void {
  const { reader, chunk, lastTextLine, splitPosition } = state;
  const start = chunk.lines.length;
  const list = reader.openList;
  const itemCount = list?.itemCount;
  reader.addLine(line);
  chunk.lines += `${line}\n`;

  if (isBlank(line)) {
    const { openLeaf } = reader;
    const isBetweenBlocks = openLeaf === null || (openLeaf.kind === "code" && !openLeaf.fence);
    if (splitPosition === null && lastTextLine !== null && isBetweenBlocks && chunk.lines.length >= limit)
      state.splitPosition = start;
    return;
  }
  const isNextItem = list !== undefined && list === reader.openList && list.itemCount !== itemCount;
  const number = isNextItem && list.firstNumber !== undefined ? list.firstNumber + list.itemCount - 1 : undefined;
  if (splitPosition !== null && lastTextLine !== null && canSplitBetween(lastTextLine, line)) {
    const end = Math.max(0, splitPosition - 1);
    beginChunk(state, end, chunk.lines.indexOf("\n", splitPosition) + 1, number);
  } else if (splitPosition === null && isNextItem && start >= limit && !/^\s/.test(line)) {
    // The chunk keeps its last line break, by which `continuationOf` finds that the list continues.
    beginChunk(state, start, start, number);
  }
  state.splitPosition = null;
  state.lastTextLine = line;
}

/**
 * Splits markdown into chunks of at least `limit` characters, at empty lines and between list items, so that the chunks
 * together look like the whole. When the text grows, all chunks but the last stay the same.
 */
export function createMarkdownSplitter(limit: number): (text: string) => string[] {
  const readLines = createIncrementalReader<SplitState>({
    create: () => ({
      reader: createReader(),
      chunks: [],
      chunk: { lines: "" },
      lastTextLine: null,
      splitPosition: null,
    }),
    fork: (state) => ({ ...state, reader: state.reader.fork(), chunk: { ...state.chunk } }),
    addLine: (state, line) => addLine(state, line, limit),
  });
  return (text) => {
    const { state, lastLine } = readLines(text);
    addLine(state, lastLine, limit);
    return [...state.chunks, toText(state.chunk).slice(0, -1)];
  };
}

export const splitMarkdown = (text: string, limit: number): string[] => createMarkdownSplitter(limit)(text);

/**
 * What continues after the chunk above: the text, or a list. A chunk that ends within a list ends with a line break.
 */
export function continuationOf(above: string | undefined): "text" | "list" | undefined {
  if (above === undefined) return undefined;
  return above.endsWith("\n") ? "list" : "text";
}
