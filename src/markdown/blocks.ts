import type { Token } from "marked";

import type { Block, ListItem, TableRow } from "./document";
import { readBlocks } from "./reading/read-blocks";
import { readTokens } from "./reading/syntax";
import { completeBlock, endsInCode, withoutUndecidedEnd } from "./reading/unfinished";

/** A line like "[1]: https://…", which names the target of links elsewhere in the text. */
const LINK_TARGET = /^ {0,3}\[(?!\^)[^\]\n]+\]:[ \t]*\S/m;

export const hasLinkTargets = (markdown: string): boolean => markdown.includes("]:") && LINK_TARGET.test(markdown);

/** Keeps the old object for each part whose source stayed the same, so that its view stays too. */
function keepSame<Part extends ListItem | TableRow>(before: readonly Part[], after: Part[]): Part[] {
  return after.map((part, index) => {
    const old = before[index];
    const isSame =
      old?.source === part.source && (!("isSpaced" in part) || part.isSpaced === (old as ListItem).isSpaced);
    return isSame ? old : part;
  });
}

function keepUnchanged(before: Block | undefined, after: Block): Block {
  if (before?.kind === "list" && after.kind === "list") {
    return { ...after, items: keepSame(before.items, after.items) };
  }
  if (before?.kind === "table" && after.kind === "table") {
    const [header = after.header] = keepSame([before.header], [after.header]);
    return { ...after, header, rows: keepSame(before.rows, after.rows) };
  }
  return after;
}

function readOpenEnd(tokens: readonly Token[]): Block[] {
  const last = tokens.findLastIndex((token) => token.type !== "space");
  const token = tokens[last];
  if (!token || token.type === "code" || endsInCode(token.raw)) return readBlocks(tokens);
  return [...readBlocks(tokens.slice(0, last)), ...readBlocks(readTokens(completeBlock(token.raw)))];
}

export type BlockParser = (markdown: string, isStreaming: boolean) => readonly Block[];

/**
 * Reads a text that grows, as a streamed answer does. Blocks that can no longer change are kept as they are, and only
 * the end is read again.
 */
export function createBlockParser(): BlockParser {
  let settledSource = "";
  let settled: Block[] = [];
  let open: Block[] = [];

  return (markdown, isStreaming) => {
    if (!markdown.startsWith(settledSource) || (!isStreaming && hasLinkTargets(markdown))) {
      settledSource = "";
      settled = [];
    }
    const end = markdown.slice(settledSource.length);
    const tokens = readTokens(isStreaming ? withoutUndecidedEnd(end) : end);
    // A list may go on after the blank line that follows it, so the last two stay open.
    const closed = isStreaming ? tokens.slice(0, -2) : [];
    const before = open;
    open = isStreaming ? readOpenEnd(tokens.slice(closed.length)) : readBlocks(tokens);
    if (closed.length > 0) {
      const blocks = readBlocks(closed);
      settled = [...settled, ...blocks.map((block, index) => keepUnchanged(before[index], block))];
      settledSource += closed.map((token) => token.raw).join("");
    } else open = open.map((block, index) => keepUnchanged(before[index], block));
    return [...settled, ...open];
  };
}
