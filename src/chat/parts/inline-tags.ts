import { BlockReader, LINE_START_LENGTH } from "@/markdown/parser/block-reader";

import { pendingCraft, readCraft, type OpenCraft } from "./craft-block";
import { createMarkupReader, type MarkupStart, type MarkupContext } from "./inline-markup";
import type { MessagePart } from "./message-part";

const FENCE_AFTER_CRAFT = /^\s*`{3,}/;
const PARTIAL_FENCE_AFTER_CRAFT = /^\s*`{0,2}$/;

type ReaderState = {
  /** Parts that no further text can change. */
  parts: MessagePart[];
  /** The text since the last part. */
  text: string;
  hasText: boolean;
  /**
   * Knows whether the text is in code or a table. It has read all lines before `line`, the beginning of the current
   * one.
   */
  lines: BlockReader;
  line: string;
  /** Whether `line` is in fenced code. Undefined until it is needed. */
  isInCode?: boolean;
  /** The last characters of the text. */
  tail: string;
  /** After an image in a list item, the indentation of the item's next lines. */
  indent: number;
  craft?: OpenCraft;
  /** A code fence surrounds the craft. Its closing line is not shown. */
  isCraftFenced: boolean;
  isStreaming: boolean;
  /** The end of the text, whose meaning depends on the text after it. */
  rest: string;
  /** The rest can't be read until one of these characters arrives. */
  awaits?: RegExp;
};

/** How to treat the end of the text: keep it for later, or show it now, while more may come or as the final text. */
type TextEnd = "open" | "growing" | "final";

const createLineReader = () => new BlockReader({ isOutline: true, hasFormulas: false });

/** Enough to find the bracket that opens a link around an image. */
const TAIL_LENGTH = 100;

const ROW = /^[ \t>]*\|/;
const OPEN_BRACKET = /\[(?:[^[\]\n]|!\[[^\]\n]*\]\([^()\s]*\))*$/;

function contextOf({ source }: MarkupStart, state: ReaderState): MarkupContext {
  const { lines, line, tail } = state;
  const isInCode = (state.isInCode ??= lines.isCode(line));
  return {
    isInCode,
    opensCode: source.length > 2 && !isInCode && lines.isCode(line + source),
    isInTableRow: () => ROW.test(line) || lines.openLeaf?.kind === "table",
    isInBracket: () => OPEN_BRACKET.test(tail),
  };
}

function addText(state: ReaderState, text: string): void {
  text.split("\n").forEach((piece, index) => {
    if (index > 0) {
      state.lines.addLine(state.line);
      state.line = "";
    }
    if (state.line.length >= LINE_START_LENGTH) return;
    state.line += piece.slice(0, LINE_START_LENGTH);
    state.isInCode = undefined;
  });
  state.hasText ||= /\S/.test(text);
  state.text += text;
  state.tail = (state.tail + text.slice(-TAIL_LENGTH)).slice(-TAIL_LENGTH);
}

const INDENT = /^ *(?:(?:[-*+]|\d{1,9}[.)]) +)?/;

/**
 * Removes the indentation of lines after an image in a list item. Without the item above, they would be read as code.
 */
function removeIndent(text: string, indent: number): string {
  const lines = text.split("\n");
  for (let index = 1; index < lines.length && /^(?: |$)/.test(lines[index]!); index++) {
    lines[index] = lines[index]!.replace(/^ */, (blanks) => blanks.slice(indent));
  }
  return lines.join("\n");
}

/** The marker of a list item, heading or quote that contains only an image. It would be left over as text. */
const EMPTY_PREFIX = /^[ \t]*(?:[-*+>]|#{1,6}|\d{1,9}[.)])[ \t]*$/;

/** Ends the current text part and adds another part. Each text part is parsed by itself, so code blocks end with it. */
function addPart(state: ReaderState, part?: MessagePart): void {
  const indent = part?.type === "image" ? INDENT.exec(state.line)![0].length : 0;
  if (state.indent > 0) state.text = removeIndent(state.text, state.indent);
  if (part?.type === "image") {
    const lineStart = state.text.lastIndexOf("\n") + 1;
    if (EMPTY_PREFIX.test(state.text.slice(lineStart))) state.text = state.text.slice(0, lineStart);
    state.hasText &&= state.text.trim() !== "";
  }
  if (state.hasText) state.parts.push({ type: "text", text: state.text });
  if (part) state.parts.push(part);
  Object.assign(state, {
    text: "",
    hasText: false,
    lines: createLineReader(),
    line: "",
    isInCode: undefined,
    tail: "",
    indent,
  });
}

/** Reads up to the next craft, or to the first markup that is incomplete. */
function readText(state: ReaderState, ending: TextEnd): void {
  const { rest } = state;
  const marks = createMarkupReader(rest, state.isStreaming);
  const keepRest = (from: number, awaits?: RegExp) => Object.assign(state, { rest: rest.slice(from), awaits });

  let at = 0;
  if (state.isCraftFenced) {
    if (ending !== "final" && PARTIAL_FENCE_AFTER_CRAFT.test(rest)) return;
    at = FENCE_AFTER_CRAFT.exec(rest)?.[0].length ?? 0;
    state.isCraftFenced = false;
  }
  for (;;) {
    const mark = marks.next(at);
    addText(state, rest.slice(at, mark?.at));
    if (!mark) return void keepRest(rest.length);
    const found = marks.read(mark, contextOf(mark, state));
    switch (found.kind) {
      case "craft":
        addPart(state);
        Object.assign(state, { craft: found.craft, isCraftFenced: found.isFenced });
        return void keepRest(found.end);
      case "part":
        addPart(state, found.part);
        break;
      case "text":
        addText(state, rest.slice(mark.at, found.end));
        break;
      case "incomplete": {
        const end = ending === "open" ? mark.at : found[ending];
        if (end === mark.at) return void keepRest(end, found.awaits);
        addText(state, rest.slice(mark.at, end));
        at = end;
        continue;
      }
    }
    at = found.end;
  }
}

function readRest(state: ReaderState, ending: TextEnd): void {
  for (;;) {
    if (!state.craft) readText(state, ending);
    if (!state.craft) return;
    const read = readCraft(state.craft, state.rest);
    Object.assign(state, { craft: read.open, rest: read.rest });
    if (read.open) return;
    addPart(state, { type: "craft", craft: read.closed });
  }
}

/** Splits an answer's text into parts while it arrives. Each update reads only the new text. */
export class InlineTagReader {
  private readonly state: ReaderState;

  /** `isStreaming` tells a live answer from a saved one. */
  constructor({ isStreaming = false } = {}) {
    this.state = {
      parts: [],
      text: "",
      hasText: false,
      lines: createLineReader(),
      line: "",
      tail: "",
      indent: 0,
      isCraftFenced: false,
      isStreaming,
      rest: "",
    };
  }

  append(text: string): void {
    const state = this.state;
    state.rest += text;
    if (!state.awaits || state.awaits.test(text)) readRest(state, "open");
  }

  /** The parts so far. While the text can grow, incomplete markup at its end is hidden. */
  parts(canGrow: boolean): MessagePart[] {
    const { parts, craft, rest, awaits } = this.state;
    const end: ReaderState = { ...this.state, parts: [], lines: this.state.lines.fork() };
    if (!craft && rest && !(canGrow && awaits)) readRest(end, canGrow ? "growing" : "final");
    if (end.craft) addPart(end, { type: "craft", craft: pendingCraft(end.craft, end.rest) });
    addPart(end);
    return parts.concat(end.parts);
  }
}
