import remend from "remend";

const FENCE_LINE = /^[ \t>]*(?:[-*+][ \t]+|\d+[.)][ \t]+)*(`{3,}|~{3,})([^\n]*)$/gm;

/** Whether the text ends within fenced code. */
export function endsInCode(text: string): boolean {
  let open: string | null = null;
  for (const [, run = "", rest = ""] of text.matchAll(FENCE_LINE)) {
    if (open === null) open = run;
    else if (run[0] === open[0] && run.length >= open.length && rest.trim() === "") open = null;
  }
  return open !== null;
}

/** A last line of nothing but signs: the next character decides what it is. */
const UNDECIDED_LINE = /(?:^|\n)[ \t>]*(?:[-*+][ \t]+)?(?:[-*+_=#|:~`$[\]!\\ \t]+|\[[xX]\]?[ \t]*|\d{1,9}[.)]?[ \t]*)$/;
const HALF_FENCE = /\n[ \t]*(?:`{1,3}|~{1,3})$/;

/** Takes away an end that can't be read yet, so that it never shows as raw signs. */
export function withoutUndecidedEnd(text: string): string {
  if (endsInCode(text)) return text.replace(HALF_FENCE, "");
  const lastLine = text.slice(text.lastIndexOf("\n") + 1);
  if (/^[ \t>]*(?:`{3,}|~{3,})/.test(lastLine)) return text;
  return text.replace(UNDECIDED_LINE, (line) => (line.startsWith("\n") ? "\n" : ""));
}

/** What the end of a text may hold of something that has only begun. */
const HALF_SIGNS = [
  /<\/?[a-zA-Z][^<>\n]{0,80}$/,
  /&#?[a-zA-Z0-9]{0,8}$/,
  /(?<=^|[^\\])\\$/,
  /(?<=^|[\s([{"'“‘])(?:\*{1,3}|_{1,3}|~{1,2}|`{1,2}|={1,2}|\$[a-zA-Z]{0,2}|\$\$|!?\[|\[\^[^\]\s]*)$/,
];

/** A header row without dashes below it gets them, and is drawn as the table that it will be. */
function completeTable(text: string): string {
  const source = text.trimEnd();
  const start = source.lastIndexOf("\n") + 1;
  const row = source.slice(start);
  const isFirstRow = /^[ \t]*\|./.test(row) && !/(?:^|\n)[ \t]*\|[^\n]*\n$/.test(source.slice(0, start));
  if (!isFirstRow) return text;
  const cells = row.replaceAll("\\|", "").replace(/\|$/, "").split("|").length - 1;
  return `${source}${row.endsWith("|") ? "" : "|"}\n${"|---".repeat(cells)}|`;
}

function isOpen(text: string, start: string, end: string): boolean {
  const index = text.lastIndexOf(start);
  return index >= 0 && text.indexOf(end, index + start.length) < 0;
}

/** A single dollar sign may be a price, so only what looks like a formula counts as one. */
function completeFormula(text: string): string {
  if (isOpen(text, "\\[", "\\]")) return `${text}\\]`;
  if (isOpen(text, "\\(", "\\)")) return `${text}\\)`;
  const line = text.slice(text.lastIndexOf("\n") + 1);
  const formula = /(?:^|[^$\\])\$(?![\s$\d])([^$]*)$/.exec(line)?.[1];
  const isFormula = formula !== undefined && /[\\^_{]/.test(formula) && line.split("$").length % 2 === 0;
  return isFormula ? `${text.trimEnd()}$` : text;
}

const completeHighlight = (text: string) => text.replace(/(^|[\s(])==(?![\s=])([^=\n]*[^=\s])\s*=?$/, "$1==$2==");

/** Brackets at the end may be a link whose address is still to come. */
const completeLink = (text: string) => text.replace(/(^|[\s([])(\[[^[\]\n]+\])$/, "$1$2(streamdown:incomplete-link)");

/** Completes what the last block of an arriving text leaves open. */
export function completeBlock(text: string): string {
  const readable = HALF_SIGNS.reduce((rest, signs) => rest.replace(signs, ""), text);
  return remend(completeLink(completeHighlight(completeFormula(completeTable(readable)))), {
    comparisonOperators: false,
    htmlTags: false,
    setextHeadings: false,
    singleTilde: false,
  });
}
