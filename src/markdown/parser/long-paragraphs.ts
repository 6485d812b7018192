import { isVisible, type Block, type Span } from "../document";
import { createLongTextReader } from "./long-texts";
import { readSpans, type SpanOptions } from "./read-spans";

/** Punctuation after a displayed formula is drawn with it. Otherwise it would stand alone on the next line. */
const STOP = /^[.,;:!?]+(?=\s|$)/;

/** The images of a span, if it has no other content. */
function imagesOf(span: Span, target?: string): Extract<Block, { kind: "image" }>[] | undefined {
  if (!isVisible(span)) return [];
  if (span.kind === "image") return [{ ...span, target }];
  const held = span.kind === "link" ? span.spans.map((inner) => imagesOf(inner, span.url)) : [];
  const images = held.flatMap((some) => some ?? []);
  return images.length > 0 && !held.includes(undefined) ? images : undefined;
}

/** Displayed formulas become blocks of their own, and so do images without text beside them. */
function toBlocks(spans: Span[]): Block[] {
  const images = spans.map((span) => imagesOf(span));
  if (!images.includes(undefined)) return images.flatMap((some) => some ?? []);
  const blocks: Block[] = [];
  let line: Span[] = [];
  const endLine = () => {
    if (line.some(isVisible)) blocks.push({ kind: "paragraph", spans: line });
    line = [];
  };
  for (const span of spans) {
    const above = blocks.at(-1);
    if (span.kind === "formula" && span.isDisplay) {
      endLine();
      blocks.push({ kind: "formula", text: span.text });
    } else if (span.kind === "text" && line.length === 0 && above?.kind === "formula") {
      const stop = STOP.exec(span.text)?.[0] ?? "";
      above.text += stop;
      line.push({ kind: "text", text: span.text.slice(stop.length).trimStart() });
    } else line.push(span);
  }
  endLine();
  return blocks;
}

const isComplete = (piece: string) => !readSpans(piece).hasUnmatched;

export type TextReader = (text: string, options: SpanOptions) => Span[];

/**
 * Reads texts that stay one block, such as a heading or a cell. If one begins with the one before it, only its new end
 * is read.
 */
export const createTextReader = (): TextReader =>
  createLongTextReader<Span, SpanOptions>({
    isComplete,
    read: (piece, { isLast }, options) => readSpans(piece, isLast ? options : { ...options, isStreaming: false }).spans,
  });

export type ParagraphReader = (text: string, options: SpanOptions) => Block[];

/** Reads paragraphs. If one begins with the one before it, only its new end is read. */
export const createParagraphReader = (): ParagraphReader =>
  createLongTextReader<Block, SpanOptions>({
    isComplete,
    read: (piece, { isFirst, isLast }, options) => {
      const spans = isLast ? readSpans(piece.trimEnd(), options) : readSpans(piece, { ...options, isStreaming: false });
      const [first, ...others] = toBlocks(spans.spans);
      if (!first) return [];
      return [!isFirst && first.kind === "paragraph" ? { ...first, continues: true } : first, ...others];
    },
  });
