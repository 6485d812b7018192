import { matchAt } from "./match-at";

/** "[citation: 1, 2]" names two sources, "[citation: 3:5]" the third. At the end of a text the "]" may be missing. */
const MARKER = /\[citation:([^\]]{0,400})(\]|$)/i;
const ELEMENT =
  /<sup\s[^<>]*data-citation\s*=\s*(?:"(\d+)"|'(\d+)'|(\d+))[^<>]*(?:\/>|>\s*(?:\[(\d+)\]\s*)?<\/sup\s*>)/i;
const CITATION = new RegExp(`${MARKER.source}|${ELEMENT.source}`, "iy");
const STOP = /[.,;:!?]?/y;
/** A group of citations, with the spaces before it and the punctuation mark after it. */
export const CITATIONS = new RegExp(`(?<![ \\t])[ \\t]*(?:${CITATION.source})+[.,;:!?]?`, "gi");

export type CitationMark = {
  /** The position of its source in the answer's list, counted from 1. */
  number: number;
  label: string;
};

function citedNumbers(list: string): string[] {
  const [first = "", ...rest] = list.split(":");
  const pieces = rest.length > 0 ? [first] : list.split(",");
  return pieces.map((piece) => piece.trim()).filter((piece) => /^\d+$/.test(piece));
}

/** Reads a group of citations and the punctuation mark after it. */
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
  const stop = matchAt(STOP, text, end)![0];
  return { citations, stop, end: end + stop.length };
}

const PARTIAL_ELEMENT = /<sup\s[^<>]*data-citation[^<>]*>[^<]*$/iy;

/** Whether the end of a streaming text may be the beginning of a citation. */
export function isPartialCitation(text: string, start: number): boolean {
  return (
    "[citation:".startsWith(text.slice(start, start + 11).toLowerCase()) ||
    matchAt(PARTIAL_ELEMENT, text, start) !== null
  );
}
