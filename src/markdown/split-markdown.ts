const FENCE = /^ {0,3}(`{3,}|~{3,})(.*)$/;
const HEADING = /^ {0,3}#{1,6}(?:\s|$)/;
const QUOTE = /^\s*>/;

const isBlank = (line: string) => line.trim() === "";

/** What the lines read so far leave open: a code fence by its sign, or a formula. */
type OpenBlock = { fence: string | null; isFormula: boolean };

function readLine(open: OpenBlock, line: string): OpenBlock {
  const [, run, rest = ""] = FENCE.exec(line) ?? [];
  if (open.fence !== null) {
    const isClosed = run !== undefined && run[0] === open.fence[0] && run.length >= open.fence.length && isBlank(rest);
    return isClosed ? { ...open, fence: null } : open;
  }
  if (run !== undefined) return { ...open, fence: run };
  const isToggled = line.trimStart().startsWith("$$") && line.split("$$").length % 2 === 0;
  return isToggled ? { ...open, isFormula: !open.isFormula } : open;
}

/** Whether the markdown on both sides of a blank line reads the same without the other side. */
const mayPart = (above: string, below: string) =>
  !HEADING.test(above) && !/^\s/.test(below) && !(QUOTE.test(above) && QUOTE.test(below));

export type Chunks = {
  chunks: string[];
  /** Where the last chunk begins in the text. */
  lastStart: number;
};

/** Cuts markdown at blank lines into chunks that reach the limit, where it stays intact on both sides. */
export function cutMarkdown(text: string, limit: number): Chunks {
  const chunks: string[] = [];
  let chunkStart = 0;
  let open: OpenBlock = { fence: null, isFormula: false };
  let above: string | null = null;
  /** The blank line that becomes a cut if the next line with text allows it. */
  let cut: { end: number; next: number } | null = null;
  for (let start = 0; start <= text.length;) {
    const newline = text.indexOf("\n", start);
    const end = newline < 0 ? text.length : newline;
    const line = text.slice(start, end);
    if (!isBlank(line)) {
      if (cut && above !== null && mayPart(above, line)) {
        chunks.push(text.slice(chunkStart, cut.end));
        chunkStart = cut.next;
      }
      cut = null;
      above = line;
    }
    open = readLine(open, line);
    const isFull = end + 1 - chunkStart >= limit;
    if (isBlank(line) && !cut && isFull && above !== null && open.fence === null && !open.isFormula) {
      cut = { end: Math.max(chunkStart, start - 1), next: end + 1 };
    }
    start = end + 1;
  }
  chunks.push(text.slice(chunkStart));
  return { chunks, lastStart: chunkStart };
}

export const splitMarkdown = (text: string, limit: number): string[] => cutMarkdown(text, limit).chunks;
