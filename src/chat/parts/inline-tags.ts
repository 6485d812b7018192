import { BlockReader } from "@/markdown/parser/block-reader";

import { pendingCraft, readCraft, type OpenCraft } from "./craft-block";
import { createMarkReader, type Mark, type Place } from "./inline-marks";
import type { MessagePart } from "./message-part";

const FENCE_AFTER_CRAFT = /^\s*`{3,}/;
const HALF_FENCE_AFTER_CRAFT = /^\s*`{0,2}$/;

type Reading = {
  /** Parts that no further text can change. */
  parts: MessagePart[];
  /** The plain text since the last of them. */
  text: string;
  hasText: boolean;
  /** The lines of the text so far, and the beginning of the one that is being read. */
  lines: BlockReader;
  line: string;
  /** Whether that beginning stands in fenced code; missing until a mark in it asks. */
  isInCode?: boolean;
  /** The last characters so far. */
  tail: string;
  /** How far the lines are indented that belong to the same item as the picture before them. */
  indent: number;
  craft?: OpenCraft;
  /** The craft stands in a code fence of its own, which closes after it. */
  isCraftFenced: boolean;
  isStreaming: boolean;
  /** Text that more text may still turn into something else. */
  rest: string;
  /** Characters without which the rest stays undecided. */
  awaits?: RegExp;
};

/** What the end of the text means: more will be read, or it is shown as it is, while it grows or for good. */
type Ending = "open" | "growing" | "final";

const readLines = () => new BlockReader({ isOutline: true, hasFormulas: false });

/** What tells fenced code from other text stands at a line's beginning. */
const LONGEST_BEGINNING = 200;
/** A bracket that opens a link around a picture stands close before it. */
const TAIL_LENGTH = 100;

const ROW = /^[ \t>]*\|/;
const OPEN_BRACKET = /\[(?:[^[\]\n]|!\[[^\]\n]*\]\([^()\s]*\))*$/;

function placeOf({ written }: Mark, reading: Reading): Place {
  const { lines, line, tail } = reading;
  const isInCode = (reading.isInCode ??= lines.isCode(line));
  return {
    isInCode,
    opensCode: written.length > 2 && !isInCode && lines.isCode(line + written),
    isInRow: () => ROW.test(line) || lines.openLeaf?.kind === "table",
    isInBracket: () => OPEN_BRACKET.test(tail),
  };
}

function addText(reading: Reading, text: string): void {
  text.split("\n").forEach((piece, index) => {
    if (index > 0) {
      reading.lines.addLine(reading.line);
      reading.line = "";
    }
    if (reading.line.length >= LONGEST_BEGINNING) return;
    reading.line += piece.slice(0, LONGEST_BEGINNING);
    reading.isInCode = undefined;
  });
  reading.hasText ||= /\S/.test(text);
  reading.text += text;
  reading.tail = (reading.tail + text.slice(-TAIL_LENGTH)).slice(-TAIL_LENGTH);
}

const INDENT = /^ *(?:(?:[-*+]|\d{1,9}[.)]) +)?/;

/** Takes lines out of an item that ended with the picture above them. Indented so far, they would read as code. */
function outdent(text: string, indent: number): string {
  const lines = text.split("\n");
  for (let index = 1; index < lines.length && /^(?: |$)/.test(lines[index]!); index++) {
    lines[index] = lines[index]!.replace(/^ */, (blanks) => blanks.slice(indent));
  }
  return lines.join("\n");
}

/** The signs of an item, a heading or a quote that holds nothing but the picture behind them. */
const LONELY_SIGNS = /^[ \t]*(?:[-*+>]|#{1,6}|\d{1,9}[.)])[ \t]*$/;

/** Ends the current text. What follows is drawn apart from it, so no code block reaches across. */
function addPart(reading: Reading, part?: MessagePart): void {
  const indent = part?.type === "image" ? INDENT.exec(reading.line)![0].length : 0;
  if (reading.indent > 0) reading.text = outdent(reading.text, reading.indent);
  if (part?.type === "image") {
    const lineStart = reading.text.lastIndexOf("\n") + 1;
    if (LONELY_SIGNS.test(reading.text.slice(lineStart))) reading.text = reading.text.slice(0, lineStart);
    reading.hasText &&= reading.text.trim() !== "";
  }
  if (reading.hasText) reading.parts.push({ type: "text", text: reading.text });
  if (part) reading.parts.push(part);
  Object.assign(reading, {
    text: "",
    hasText: false,
    lines: readLines(),
    line: "",
    isInCode: undefined,
    tail: "",
    indent,
  });
}

/** Reads up to a craft's tag, or as far as can be told. */
function readText(reading: Reading, ending: Ending): void {
  const { rest } = reading;
  const marks = createMarkReader(rest, reading.isStreaming);
  const leave = (from: number, awaits?: RegExp) => Object.assign(reading, { rest: rest.slice(from), awaits });

  let at = 0;
  if (reading.isCraftFenced) {
    if (ending !== "final" && HALF_FENCE_AFTER_CRAFT.test(rest)) return;
    at = FENCE_AFTER_CRAFT.exec(rest)?.[0].length ?? 0;
    reading.isCraftFenced = false;
  }
  for (;;) {
    const mark = marks.next(at);
    addText(reading, rest.slice(at, mark?.at));
    if (!mark) return void leave(rest.length);
    const found = marks.read(mark, placeOf(mark, reading));
    switch (found.kind) {
      case "craft":
        addPart(reading);
        Object.assign(reading, { craft: found.craft, isCraftFenced: found.isFenced });
        return void leave(found.end);
      case "part":
        addPart(reading, found.part);
        break;
      case "text":
        addText(reading, rest.slice(mark.at, found.end));
        break;
      case "undecided": {
        const end = ending === "open" ? mark.at : found[ending];
        if (end === mark.at) return void leave(end, found.awaits);
        addText(reading, rest.slice(mark.at, end));
        at = end;
        continue;
      }
    }
    at = found.end;
  }
}

function readOn(reading: Reading, ending: Ending): void {
  for (;;) {
    if (!reading.craft) readText(reading, ending);
    if (!reading.craft) return;
    const read = readCraft(reading.craft, reading.rest);
    Object.assign(reading, { craft: read.open, rest: read.rest });
    if (read.open) return;
    addPart(reading, { type: "craft", craft: read.closed });
  }
}

/**
 * Cuts an answer's text into parts while it arrives. Every piece is read once, so that a long answer costs no more
 * at its end than at its beginning.
 */
export class InlineTagReader {
  private readonly reading: Reading;

  /** The text is arriving while the server writes it. */
  constructor({ isStreaming = false } = {}) {
    this.reading = {
      parts: [],
      text: "",
      hasText: false,
      lines: readLines(),
      line: "",
      tail: "",
      indent: 0,
      isCraftFenced: false,
      isStreaming,
      rest: "",
    };
  }

  append(text: string): void {
    const reading = this.reading;
    reading.rest += text;
    if (!reading.awaits || reading.awaits.test(text)) readOn(reading, "open");
  }

  /** The parts so far. While the text can grow, markup that has only half arrived at its end is left out. */
  parts(canGrow: boolean): MessagePart[] {
    const { parts, craft, rest, awaits } = this.reading;
    const end: Reading = { ...this.reading, parts: [], lines: this.reading.lines.fork() };
    if (!craft && rest && !(canGrow && awaits)) readOn(end, canGrow ? "growing" : "final");
    if (end.craft) addPart(end, { type: "craft", craft: pendingCraft(end.craft, end.rest) });
    addPart(end);
    return parts.concat(end.parts);
  }
}
