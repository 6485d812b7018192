import type { BlockReader } from "./block-reader";

/** A line of nothing but markup: the next character decides what it becomes. */
const UNDECIDED =
  /^[ \t>]*(?:(?:[-*+]|\d{1,9}[.)])[ \t]+)?(?:[-*+_=#|:~`$[\]!\\ \t]+|\[[xX]\]?[ \t]*|\[\^[^\]\s]*\]?:?[ \t]*|\d{1,9}[.)]?[ \t]*|\\[a-z]+(?:\{[a-z*]*)?)?$/;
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
