import type { BlockReader } from "./block-reader";

/** The beginnings of markup that look like text, or like other markup, until the next characters arrive. */
const BEGINNINGS = {
  marks: /[-*+_=#|:~`$[\]!\\ \t]+/,
  checkbox: /\[[xX]\]?[ \t]*/,
  number: /\d{1,9}[.)]?[ \t]*/,
  footnote: /\[\^[^\]\s]*\]?:?[ \t]*/,
  formula: /\\[a-z]+(?:\{[a-z*]*)?/,
};
const BEGINNING = Object.values(BEGINNINGS)
  .map(({ source }) => source)
  .join("|");
/** A line of nothing but markup, which may be in a quote or list item. */
const UNDECIDED = new RegExp(`^[ \\t>]*(?:(?:[-*+]|\\d{1,9}[.)])[ \\t]+)?(?:${BEGINNING})?$`);
const LONGEST_UNDECIDED = 100;

const PARTIAL_FENCE = /^[ \t>]*(?:`+|~+)[ \t]*$/;
const HEADER = /^\|.*[^\s|]/;

/** Adds the last, incomplete line of a streaming text, unless it would show raw markup for a moment. */
export function addPartialLine(reader: BlockReader, line: string): void {
  const { openLeaf } = reader;
  if (openLeaf?.kind === "code" && openLeaf.fence) {
    if (line && !PARTIAL_FENCE.test(line)) reader.addLine(line);
  } else if (/^[ \t>]*(?:`{3,}|~{3,})/.test(line) || line.length > LONGEST_UNDECIDED || !UNDECIDED.test(line)) {
    if (line) reader.addLine(line);
  }
  // Shows a first row as a table at once, before the line of dashes below it has arrived.
  const { openLeaf: last } = reader;
  const header = last?.kind === "paragraph" ? last.text.slice(last.text.lastIndexOf("\n") + 1) : "";
  if (!HEADER.test(header)) return;
  const columns = header.replaceAll("\\|", "").trim().replace(/\|$/, "").split("|").length - 1;
  reader.addLineWithin("|---".repeat(columns) + "|");
}
