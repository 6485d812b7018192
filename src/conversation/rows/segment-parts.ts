import type { MessagePart, TextPart } from "@/chat/parts/message-part";
import { hasLinkTargets } from "@/markdown/parser/links";
import { createMarkdownSplitter } from "@/markdown/split-markdown";

/** A text longer than this is cut into chunks of at least this length. */
const MIN_CHUNK_LENGTH = 1200;

export type Segmentation = {
  /** The parts of a message, in which each long text is replaced by its chunks. */
  parts: MessagePart[];
  /** The index of the part that begins each row. */
  starts: number[];
};

const segmentations = new WeakMap<readonly MessagePart[], Segmentation>();
const chunksOf = new WeakMap<TextPart, TextPart[]>();

type Cutter = { cut: (text: string) => string[]; source: string; parts: TextPart[] };

/** The texts that were cut last. When one of them has grown, as while an answer streams, only its end is cut again. */
let cutters: Cutter[] = [];
const MAX_CUTTERS = 3;

function cutText(part: TextPart): TextPart[] {
  const { text } = part;
  // A link whose address is defined elsewhere in the text would not find it in another chunk.
  if (text.length <= MIN_CHUNK_LENGTH || hasLinkTargets(text)) return [part];
  const known = chunksOf.get(part);
  if (known) return known;
  const cutter: Cutter = cutters.find(({ source }) => text.startsWith(source)) ?? {
    cut: createMarkdownSplitter(MIN_CHUNK_LENGTH),
    source: "",
    parts: [],
  };
  const parts = cutter
    .cut(text)
    .map((chunk, index) =>
      cutter.parts[index]?.text === chunk ? cutter.parts[index] : { type: "text" as const, text: chunk },
    );
  cutters = [{ cut: cutter.cut, source: text, parts }, ...cutters.filter((other) => other !== cutter)].slice(
    0,
    MAX_CUTTERS,
  );
  chunksOf.set(part, parts);
  return parts;
}

/** Cuts the long texts of a message into chunks, each of which starts a row. Results are cached for each `parts`. */
export function segmentParts(parts: readonly MessagePart[]): Segmentation {
  const known = segmentations.get(parts);
  if (known) return known;
  const segmentation: Segmentation = { parts: [], starts: [0] };
  for (const part of parts) {
    if (part.type !== "text") {
      segmentation.parts.push(part);
      continue;
    }
    cutText(part).forEach((chunk, index) => {
      if (index > 0) segmentation.starts.push(segmentation.parts.length);
      segmentation.parts.push(chunk);
    });
  }
  segmentations.set(parts, segmentation);
  return segmentation;
}

/** The parts of one row, from index `from` up to, but not including, `to`. */
export function rowRange({ parts, starts }: Segmentation, row: number, rowCount: number): { from: number; to: number } {
  if (rowCount === 1) return { from: 0, to: parts.length };
  const from = starts[row] ?? parts.length;
  return { from, to: row === rowCount - 1 ? parts.length : (starts[row + 1] ?? parts.length) };
}
