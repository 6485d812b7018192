/*
 * Feeds markdown line by line to a block reader, which tells code lines from text. Code lines are
 * copied as they are, while text lines are collected into a paragraph that is rewritten between
 * its code spans. The reader keeps state, so it must get each line once and in order.
 */
import { BlockReader } from "@/markdown/parser/block-reader";
import { findCodeEnd } from "@/markdown/parser/code-spans";

type Rewrite = (text: string) => string;

/** Backticks, which may start code. Matches escaped characters too, because an escaped backtick doesn't. */
const BACKTICKS = /\\[!-/:-@[-`{-~]|`+/g;

function rewriteParagraph(paragraph: string, rewrite: Rewrite): string {
  let result = "";
  let position = 0;
  for (const { 0: sign, index } of paragraph.matchAll(BACKTICKS)) {
    // A backtick before `position` lies in a span already copied. Without an end, the backticks
    // stay in the text that is rewritten next.
    const end = index < position || sign.startsWith("\\") ? undefined : findCodeEnd(paragraph, index).end;
    if (end === undefined) continue;
    result += rewrite(paragraph.slice(position, index)) + paragraph.slice(index, end);
    position = end;
  }
  return result + rewrite(paragraph.slice(position));
}

/** Applies `rewrite` to the markdown, but not to code blocks and code spans in it. */
export function rewriteOutsideCode(markdown: string, rewrite: Rewrite): string {
  const reader = new BlockReader({ isOutline: true, hasFormulas: false });
  let result = "";
  let paragraph = "";
  for (const line of markdown.split(/(?<=\n)/)) {
    const trimmedLine = line.trimEnd();
    // Read before `addLine`, which can change the open leaf that is compared below.
    const leaf = reader.openLeaf;
    const isFenced = reader.isCode(trimmedLine);
    reader.addLine(trimmedLine);
    const isCode = isFenced || reader.openLeaf?.kind === "code";
    // Table rows are rewritten one by one, so backticks in different rows can't pair up.
    const isSameParagraph = !isCode && leaf !== null && leaf === reader.openLeaf && leaf.kind !== "table";
    if (!isSameParagraph) {
      result += rewriteParagraph(paragraph, rewrite);
      paragraph = "";
    }
    if (isCode) result += line;
    else paragraph += line;
  }
  return result + rewriteParagraph(paragraph, rewrite);
}
