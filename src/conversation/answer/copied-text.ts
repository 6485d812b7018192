import { toSubscript, toSuperscript } from "@/markdown/formulas/formula-symbols";
import { CITATIONS, readCitations } from "@/markdown/parser/citation-marks";

import { rewriteOutsideCode } from "./outside-code";

const SCRIPT = /<(su[bp])(?:\s[^<>]*)?>([^<]*)<\/\1\s*>/gi;
const LOOSE_SUP_TAG = /<\/?sup(?:[\s/][^<>]*)?>/gi;
const ORDINAL = /^(?:st|nd|rd|th)$/i;

/** Writes "10<sup>6</sup>" as "10⁶": without the tags alone it would become "106". */
function writeScript(_element: string, tag: string, content: string): string {
  const [sign, translate] = tag.toLowerCase() === "sup" ? ["^", toSuperscript] : ["_", toSubscript];
  const text = content.trim();
  if (ORDINAL.test(text) || /\s/.test(text)) return content;
  return translate(text) ?? (text.length > 1 ? `${sign}(${text})` : sign + text);
}

function writeCitations(all: string): string {
  const { citations = [], stop = "" } = readCitations(all.trimStart(), 0) ?? {};
  return stop + citations.map(({ label }) => ` ${label}`).join("");
}

/** Converts the markdown of an answer for the clipboard: citations become plain numbers. Code is not changed. */
export const copiedText = (markdown: string): string =>
  rewriteOutsideCode(markdown, (text) =>
    text.replace(CITATIONS, writeCitations).replace(SCRIPT, writeScript).replace(LOOSE_SUP_TAG, ""),
  );
