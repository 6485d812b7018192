/** "[citation: 1, 2]" names two sources, "[citation: 3:5]" the third. One without an end is still arriving. */
const MARKER = /\[citation:([^\]]{0,400})(\]|$)/i;
const ELEMENT =
  /<sup\s[^<>]*data-citation\s*=\s*(?:"(\d+)"|'(\d+)'|(\d+))[^<>]*(?:\/>|>\s*(?:\[(\d+)\]\s*)?<\/sup\s*>)/i;
const CITATION = new RegExp(`${MARKER.source}|${ELEMENT.source}`, "iy");
const STOP = /[.,;:!?]?/y;
/** Citations that follow each other, with the blanks before them and the punctuation mark behind them. */
export const CITATIONS = new RegExp(`(?<![ \\t])[ \\t]*(?:${CITATION.source})+[.,;:!?]?`, "gi");

export type CitationMark = {
  /** Which of the answer's sources it names, counted from 1. */
  number: number;
  label: string;
};

function citedNumbers(list: string): string[] {
  const [first = "", ...rest] = list.split(":");
  const pieces = rest.length > 0 ? [first] : list.split(",");
  return pieces.map((piece) => piece.trim()).filter((piece) => /^\d+$/.test(piece));
}

/** Reads the citations that follow each other at a place, and the punctuation mark behind them. */
export function readCitations(
  text: string,
  start: number,
): { citations: CitationMark[]; stop: string; end: number } | undefined {
  const citations: CitationMark[] = [];
  CITATION.lastIndex = start;
  let end = start;
  for (let match = CITATION.exec(text); match; match = CITATION.exec(text)) {
    const [, list, bracket, double, single, bare, shown] = match;
    const numbers = list === undefined ? [double ?? single ?? bare!] : bracket ? citedNumbers(list) : [];
    citations.push(...numbers.map((number) => ({ number: Number(number), label: `[${shown ?? number}]` })));
    end = CITATION.lastIndex;
  }
  if (end === start) return undefined;
  STOP.lastIndex = end;
  const stop = STOP.exec(text)![0];
  return { citations, stop, end: end + stop.length };
}

/** What may still become a citation at the end of an arriving text. */
const PARTIAL_ELEMENT = /<sup\s[^<>]*data-citation[^<>]*>[^<]*$/iy;

export function isPartialCitation(text: string, start: number): boolean {
  PARTIAL_ELEMENT.lastIndex = start;
  return "[citation:".startsWith(text.slice(start, start + 11).toLowerCase()) || PARTIAL_ELEMENT.test(text);
}
