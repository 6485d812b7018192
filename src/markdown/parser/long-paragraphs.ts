import { isVisible, type Block, type Span } from "../document";
import { createLongTextReader } from "./long-texts";
import { readSpans, type ReadingOptions } from "./read-spans";

/** It ends the sentence of the formula before it, and would stand alone on the next line. */
const STOP = /^[.,;:!?]+(?=\s|$)/;

/** The pictures that a span holds, if it holds nothing else. */
function picturesOf(span: Span, target?: string): Extract<Block, { kind: "image" }>[] | undefined {
  if (!isVisible(span)) return [];
  if (span.kind === "image") return [{ ...span, target }];
  const held = span.kind === "link" ? span.spans.map((inner) => picturesOf(inner, span.url)) : [];
  const pictures = held.flatMap((some) => some ?? []);
  return pictures.length > 0 && !held.includes(undefined) ? pictures : undefined;
}

/** Formulas on display stand between the lines, and pictures without any text beside them too. */
function toBlocks(spans: Span[]): Block[] {
  const pictures = spans.map((span) => picturesOf(span));
  if (!pictures.includes(undefined)) return pictures.flatMap((some) => some ?? []);
  const blocks: Block[] = [];
  let line: Span[] = [];
  const endLine = () => {
    if (line.some(isVisible)) blocks.push({ kind: "paragraph", spans: line });
    line = [];
  };
  for (const span of spans) {
    const above = blocks.at(-1);
    if (span.kind === "math" && span.isDisplay) {
      endLine();
      blocks.push({ kind: "math", text: span.text });
    } else if (span.kind === "text" && line.length === 0 && above?.kind === "math") {
      const stop = STOP.exec(span.text)?.[0] ?? "";
      above.text += stop;
      line.push({ kind: "text", text: span.text.slice(stop.length).trimStart() });
    } else line.push(span);
  }
  endLine();
  return blocks;
}

const isWhole = (piece: string) => !readSpans(piece).isLoose;

/** Reads the text of a heading, a cell or the like. A very long one is read in pieces too. */
export function readText(text: string, options: ReadingOptions): Span[] {
  const read = createLongTextReader<Span, ReadingOptions>({
    isWhole,
    read: (piece, { isLast }) => readSpans(piece, isLast ? options : { ...options, isStreaming: false }).spans,
  });
  return read(text, options);
}

export type ParagraphReader = (text: string, options: ReadingOptions) => Block[];

/** Reads paragraphs, of which the one that was read last may have grown. */
export const createParagraphReader = (): ParagraphReader =>
  createLongTextReader<Block, ReadingOptions>({
    isWhole,
    read: (piece, { isFirst, isLast }, options) => {
      const spans = isLast ? readSpans(piece.trimEnd(), options) : readSpans(piece, { ...options, isStreaming: false });
      const [first, ...others] = toBlocks(spans.spans);
      if (!first) return [];
      return [!isFirst && first.kind === "paragraph" ? { ...first, goesOn: true } : first, ...others];
    },
  });
