import type { BlockReader } from "./block-reader";

/** A line of nothing but signs: the next character decides what it is. */
const UNDECIDED = /^[ \t>]*(?:[-*+][ \t]+)?(?:[-*+_=#|:~`$[\]!\\ \t]+|\[[xX]\]?[ \t]*|\d{1,9}[.)]?[ \t]*)$/;
const LONGEST_UNDECIDED = 100;

const PARTIAL_FENCE = /^[ \t]*(?:`+|~+)[ \t]*$/;
const HEADER = /^\|.*[^\s|]/;

/** Adds the beginning of a line, unless it would show as raw signs. */
export function addPartialLine(reader: BlockReader, line: string): void {
  const { openLeaf } = reader;
  if (openLeaf?.kind === "code" && openLeaf.fence) {
    if (line && !PARTIAL_FENCE.test(line)) reader.addLine(line);
  } else if (/^[ \t>]*(?:`{3,}|~{3,})/.test(line) || line.length > LONGEST_UNDECIDED || !UNDECIDED.test(line)) {
    if (line) reader.addLine(line);
  }
  // A table's first row is drawn as the table that it will be.
  const { openLeaf: last } = reader;
  const header = last?.kind === "paragraph" ? last.text.slice(last.text.lastIndexOf("\n") + 1) : "";
  if (!HEADER.test(header)) return;
  const columns = header.replaceAll("\\|", "").trim().replace(/\|$/, "").split("|").length - 1;
  reader.addLineWithin("|---".repeat(columns) + "|");
}
