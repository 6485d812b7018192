/*
 * Turns marked's block tokens into the blocks of the document. readBlocks hands each token to
 * readExtra or readBlock, and quotes and list items lead back into readBlocks, so the nesting of
 * the tokens is kept. Inline content comes from readSpans, and readParagraph decides whether it
 * stays a paragraph or becomes image blocks. A token may give no block, one or several, so the
 * readers return arrays that are joined in order.
 */
import type { MarkedToken, Token, Tokens } from "marked";

import type { Block, ListItem, Span, TableRow } from "../document";
import { formulaText } from "./formula";
import { readSpans } from "./read-spans";
import { isExtraToken, readInlineTokens, type ExtraToken } from "./syntax";

const EDGE_BREAKS = /^\n+|\n+$/g;

function isVisible(spans: readonly Span[]): boolean {
  return spans.some((span) => span.kind !== "text" || span.text.trim() !== "");
}

/** A picture on a line of its own stands as a block between the text around it. */
function readParagraph(tokens: readonly Token[]): Block[] {
  const blocks: Block[] = [];
  let line: Span[] = [];
  const endLine = () => {
    if (isVisible(line)) blocks.push({ kind: "paragraph", spans: line });
    line = [];
  };
  const spans = readSpans(tokens);
  // An image becomes a block only if the rest of the paragraph is blank. Beside visible text it
  // stays a span at its place in the line.
  const isOnlyImages = spans.every((span) => span.kind === "image" || !isVisible([span]));
  for (const span of spans) {
    if (span.kind === "image" && isOnlyImages) {
      endLine();
      blocks.push(span);
    } else line.push(span);
  }
  endLine();
  return blocks;
}

/**
 * isDone stays undefined for an item without a checkbox. isSpaced looks for an empty line at the
 * end of the item before, as in "- a\n\n", so it is false for the first item.
 */
function readItem(item: Tokens.ListItem, previous: Tokens.ListItem | undefined): ListItem {
  return {
    source: item.raw,
    isDone: item.task ? Boolean(item.checked) : undefined,
    isSpaced: previous !== undefined && /\n[ \t]*\n[ \t]*$/.test(previous.raw),
    blocks: readBlocks(item.tokens),
  };
}

function readRow(cells: readonly Tokens.TableCell[]): TableRow {
  return { source: cells.map((cell) => cell.text).join("|"), cells: cells.map((cell) => readSpans(cell.tokens)) };
}

function readExtra(token: ExtraToken): Block[] {
  if (token.type === "mathBlock") return [{ kind: "math", text: formulaText(token.text) }];
  if (token.type === "footnote") {
    const mark: Span = { kind: "superscript", spans: [{ kind: "text", text: token.text }] };
    return [{ kind: "paragraph", spans: [mark, { kind: "text", text: " " }, ...readSpans(token.tokens)] }];
  }
  // The inline kinds have no block form of their own and are wrapped in a paragraph.
  return readParagraph([token]);
}

function readBlock(token: MarkedToken): Block[] {
  switch (token.type) {
    case "space":
    case "def":
    case "checkbox":
      return [];
    case "heading":
      return [{ kind: "heading", level: token.depth, spans: readSpans(token.tokens) }];
    case "code":
      // Only the start of the info string names the language: "ts {1,3}" gives "ts".
      return [{ kind: "code", language: token.lang?.split(/[\s{,]/)[0] ?? "", text: token.text }];
    case "blockquote":
      return [{ kind: "quote", blocks: readBlocks(token.tokens) }];
    case "list": {
      const items = token.items.map((item, index) => readItem(item, token.items[index - 1]));
      // marked gives an unordered list an empty start, which Number would turn into 0, a valid
      // first number.
      return [{ kind: "list", firstNumber: token.ordered ? Number(token.start) : undefined, items }];
    }
    case "table": {
      const alignments = token.align.map((side) => side ?? "left");
      return [{ kind: "table", alignments, header: readRow(token.header), rows: token.rows.map(readRow) }];
    }
    case "hr":
      return [{ kind: "rule" }];
    case "html":
      // marked keeps an HTML block as raw text, so its inline tokens are made here. Line breaks
      // left at its edges would turn into blanks.
      return readParagraph(readInlineTokens(token.text.replace(EDGE_BREAKS, "")));
    case "paragraph":
    case "text":
      return readParagraph(token.tokens ?? [token]);
    default:
      return readParagraph([token]);
  }
}

export function readBlocks(tokens: readonly Token[]): Block[] {
  return tokens.flatMap((token) => (isExtraToken(token) ? readExtra(token) : readBlock(token as MarkedToken)));
}
