import type { Block, Span } from "../document";
import { readSpans, type ReadingOptions } from "./read-spans";

/** A paragraph longer than this is broken at the end of a sentence, so that a text without any end stays quick. */
const LONG = 3000;
const LONGEST = 5000;
const MOST_TRIES = 5;
const SENTENCE_END = /[.!?…]["'”’)\]]*\s+(?=\S)|[。！？]["”’」』)]*(?=[^\s"”’」』)])/g;

/** It ends the sentence of the formula before it, and would stand alone on the next line. */
const STOP = /^[.,;:!?]+(?=\s|$)/;

const isVisible = (span: Span) => span.kind !== "text" || span.text.trim() !== "";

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

/** Where a very long text is broken: behind a sentence that holds whole signs, if there is one. */
function findBreak(text: string): number | undefined {
  if (text.length <= LONG) return undefined;
  SENTENCE_END.lastIndex = LONG;
  for (let tries = 0; tries < MOST_TRIES && SENTENCE_END.exec(text); tries++) {
    const end = SENTENCE_END.lastIndex;
    if (end > LONGEST) break;
    if (!readSpans(text.slice(0, end)).isLoose) return end;
  }
  if (text.length <= LONGEST) return undefined;
  const blank = text.lastIndexOf(" ", LONGEST);
  return blank > LONG ? blank + 1 : LONGEST;
}

function readPiece(text: string, options: ReadingOptions, goesOn: boolean): Block[] {
  const [first, ...others] = toBlocks(readSpans(text, options).spans);
  if (!first) return [];
  return [goesOn && first.kind === "paragraph" ? { ...first, goesOn } : first, ...others];
}

export type ParagraphReader = (text: string, options: ReadingOptions) => Block[];

/** Reads paragraphs, of which the one that was read last may have grown. */
export function createParagraphReader(): ParagraphReader {
  let settledText = "";
  let settled: Block[] = [];
  return (text, options) => {
    const isKnown = settledText !== "" && text.startsWith(settledText);
    const blocks = isKnown ? settled.slice() : [];
    let start = isKnown ? settledText.length : 0;
    let rest = text.slice(start);
    for (let end = findBreak(rest); end; end = findBreak(rest)) {
      blocks.push(...readPiece(rest.slice(0, end), { ...options, isArriving: false }, start > 0));
      start += end;
      rest = text.slice(start);
    }
    if (start > 0) [settledText, settled] = [text.slice(0, start), blocks.slice()];
    return [...blocks, ...readPiece(rest.trimEnd(), options, start > 0)];
  };
}
