/*
 * Guesses row heights from the text and the kinds of parts, without drawing anything. A prompt is
 * counted in wrapped lines. An answer is first cut into the same segments as its rows, and then
 * just the parts of the given row are added up.
 */
import { PixelRatio } from "react-native";

import { getTextFromParts, type MessagePart } from "@/chat/parts/message-part";

import { rowRange, segmentParts } from "./segment-parts";
import type { ThreadRow } from "./thread-rows";

/** All heights are in points, at the normal font size. */
const USER = { charactersPerLine: 34, line: 22, extra: 32 };
/**
 * `firstExtra` and `lastExtra` are added once per answer, on its first and last row.
 */
const ANSWER = { charactersPerLine: 44, line: 23, blankLine: 13, tableLine: 39, firstExtra: 28, lastExtra: 60 };
const ATTACHMENT = 52;
const STEP = 27;
const IMAGE = 360;
const VIDEO = 215;
const CRAFT = 86;
const PRODUCTS = 300;
const OTHER = 180;

const FENCE = /^ {0,3}(?:`{3,}|~{3,})/;

/**
 * Larger letters fill a line sooner: 70 characters at 34 per line take 3 lines, and 4 at a scale
 * of 1.5. An empty line still counts as one.
 */
const wrappedLines = (line: string, charactersPerLine: number, fontScale: number) =>
  Math.max(1, Math.ceil((line.length * fontScale) / charactersPerLine));

function markdownHeight(text: string, fontScale: number): number {
  // Fence lines switch this and add no height. Lines of code count once however long they are, and
  // blank ones count in full. After a fence that is still open, the rest counts as code.
  let isCode = false;
  let height = 0;
  for (const line of text.split("\n")) {
    if (FENCE.test(line)) isCode = !isCode;
    else if (isCode) height += ANSWER.line;
    else if (line.trim() === "") height += ANSWER.blankLine;
    else if (/^\s*\|/.test(line)) height += ANSWER.tableLine;
    else height += wrappedLines(line, ANSWER.charactersPerLine, fontScale) * ANSWER.line;
  }
  return height * fontScale;
}

function partHeight(part: MessagePart, fontScale: number): number {
  switch (part.type) {
    case "text":
      return markdownHeight(part.text, fontScale);
    case "reasoning":
    case "progress":
      return STEP * fontScale;
    case "image":
      return IMAGE;
    case "video":
      return VIDEO;
    case "craft":
      return CRAFT;
    case "products":
      return PRODUCTS;
    case "video-consent":
    case "services":
      return OTHER;
  }
}

/** Estimates the height of a row before it is drawn. */
export function estimateRowSize(
  { message, index, rowCount }: Pick<ThreadRow, "message" | "index" | "rowCount">,
  parts: readonly MessagePart[],
  fontScale = PixelRatio.getFontScale(),
): number {
  // Attachments count for a prompt and for the first row of an answer, not for later rows.
  const attachments = ATTACHMENT * (message.attachments?.length ?? 0);
  if (message.role === "user") {
    const lines = getTextFromParts(parts)
      .split("\n")
      .reduce((sum, line) => sum + wrappedLines(line, USER.charactersPerLine, fontScale), 0);
    return lines * USER.line * fontScale + USER.extra + attachments;
  }
  const segmentation = segmentParts(parts);
  const { from, to } = rowRange(segmentation, index, rowCount);
  const rowParts = segmentation.parts.slice(from, to);
  const height = Math.round(rowParts.reduce((sum, part) => sum + partHeight(part, fontScale), 0));
  // An answer in one row is both first and last: a single line gives 23 + 28 + 60 = 111.
  return height + (index === 0 ? ANSWER.firstExtra + attachments : 0) + (index === rowCount - 1 ? ANSWER.lastExtra : 0);
}
