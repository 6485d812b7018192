import { BlockReader } from "@/markdown/parser/block-reader";
import { findCodeEnd } from "@/markdown/parser/code-spans";

type Rewrite = (text: string) => string;

/** A backslash keeps the sign behind it from meaning anything. */
const TICKS = /\\[!-/:-@[-`{-~]|`+/g;

function rewriteParagraph(paragraph: string, rewrite: Rewrite): string {
  let result = "";
  let position = 0;
  for (const { 0: sign, index } of paragraph.matchAll(TICKS)) {
    const end = index < position || sign.startsWith("\\") ? undefined : findCodeEnd(paragraph, index).end;
    if (end === undefined) continue;
    result += rewrite(paragraph.slice(position, index)) + paragraph.slice(index, end);
    position = end;
  }
  return result + rewrite(paragraph.slice(position));
}

/** Rewrites markdown, but leaves code as it is. */
export function rewriteOutsideCode(markdown: string, rewrite: Rewrite): string {
  const reader = new BlockReader({ isOutline: true, hasFormulas: false });
  let result = "";
  let paragraph = "";
  for (const line of markdown.split(/(?<=\n)/)) {
    const written = line.trimEnd();
    const leaf = reader.openLeaf;
    const isFenced = reader.isCode(written);
    reader.addLine(written);
    const isCode = isFenced || reader.openLeaf?.kind === "code";
    const goesOn = !isCode && leaf !== null && leaf === reader.openLeaf && leaf.kind !== "table";
    if (!goesOn) {
      result += rewriteParagraph(paragraph, rewrite);
      paragraph = "";
    }
    if (isCode) result += line;
    else paragraph += line;
  }
  return result + rewriteParagraph(paragraph, rewrite);
}
