import { lowered, raised } from "@/markdown/formulas/formula-symbols";

import { createOutsideCodeRewriter } from "./outside-code";

const MARKER = /\[citation:([^\]]{0,400})\]/gi;
const HALF_MARKER = /\[citation:[^\]]*$/i;
/** What a marker looks like before it can be told from other brackets. */
const BEGINNING_MARKER = /\[(?:c(?:i(?:t(?:a(?:t(?:i(?:on?)?)?)?)?)?)?)?$/i;

const CITATION =
  /<sup\s[^<>]*data-citation\s*=\s*(?:"(\d+)"|'(\d+)'|(\d+))[^<>]*(?:\/>|>\s*(?:\[(\d+)\]\s*)?<\/sup\s*>)/i;
/** Citations that follow each other, with the blanks before them and the punctuation mark behind them. */
const CITATIONS = new RegExp(`[ \\t]*((?:${CITATION.source.replace(/\((?!\?)/g, "(?:")})+)([.,;:!?]?)`, "gi");

const SCRIPT = /<(su[bp])(?:\s[^<>]*)?>([^<]*)<\/\1\s*>/gi;
/** What belongs to no whole element, which the markdown draws as it is. */
const LOOSE_SUP_TAG = /(<sup(?:\s[^<>]*)?>[^<]*<\/sup\s*>)|<\/?sup(?:[\s/][^<>]*)?>/gi;
const ORDINAL = /^(?:st|nd|rd|th)$/i;
const BEGINNING_SUP = /<(?:s(?:up?)?)?$/i;
const HALF_SUP = /[ \t]*<sup(?:[\s/][^<>]*|(?:\s[^<>]*[^/<>])?>[^<]{0,40}(?:<\/?(?:s(?:up?)?)?\s*)?)$/i;

export type CitationOptions = {
  /** The answer's sources: a citation that names one of them becomes a link to it. Without them, the text is copied. */
  sources?: readonly unknown[];
  /** The text is still arriving, so its end may hold half a citation. */
  isStreaming?: boolean;
};

/** "1, 2" names two sources, "3:5" the third. */
function citedNumbers(list: string): string[] {
  const [first = "", ...rest] = list.split(":");
  const pieces = rest.length > 0 ? [first] : list.split(",");
  return pieces.map((piece) => piece.trim()).filter((piece) => /^\d+$/.test(piece));
}

function drawCitation(element: string, sources: readonly unknown[] = []): string {
  const [, double, single, bare, shown] = CITATION.exec(element) ?? [];
  const number = Number(double ?? single ?? bare);
  const label = `[${shown ?? number}]`;
  // The blanks make the link wide enough for a finger, and keep it apart from another behind it.
  return sources[number - 1] === undefined ? ` ${label}` : `[\u00a0${label}\u2005](cite:${number})`;
}

/** Without its tags, "10<sup>6</sup>" would read as 106. */
function writeScript(element: string, tag: string, content: string): string {
  const [sign, translate] = tag.toLowerCase() === "sup" ? ["^", raised] : ["_", lowered];
  const text = content.trim();
  if (ORDINAL.test(text) || /\s/.test(text)) return content;
  return translate(text) ?? (text.length > 1 ? `${sign}(${text})` : sign + text);
}

function formatText(text: string, sources: readonly unknown[] | undefined): string {
  const marked = text.replace(MARKER, (_marker, list: string) =>
    citedNumbers(list)
      .map((number) => `<sup data-citation="${number}"></sup>`)
      .join(""),
  );
  if (!/<\/?su[bp]/i.test(marked)) return marked;
  const single = new RegExp(CITATION.source, "gi");
  const cited = marked.replace(CITATIONS, (_all, elements: string, punctuation: string) => {
    const drawn = (elements.match(single) ?? []).map((element) => drawCitation(element, sources));
    return punctuation + drawn.join("");
  });
  return (sources ? cited : cited.replace(SCRIPT, writeScript)).replace(LOOSE_SUP_TAG, "$1");
}

/** So much of a text's end may hold half a citation. */
const END_LENGTH = 500;

function withoutHalfCitation(text: string, isStreaming: boolean): string {
  const start = Math.max(0, text.length - END_LENGTH);
  const end = text.slice(start).replace(HALF_MARKER, "");
  const whole = isStreaming ? end.replace(BEGINNING_MARKER, "").replace(BEGINNING_SUP, "").replace(HALF_SUP, "") : end;
  return text.slice(0, start) + whole;
}

export type CitationFormatter = (text: string, options?: CitationOptions) => string;

/** A formatter for one text, which may have grown from time to time. */
export function createCitationFormatter(): CitationFormatter {
  let latest: CitationOptions = {};
  const create = () =>
    createOutsideCodeRewriter((piece, isEnd) =>
      formatText(isEnd ? withoutHalfCitation(piece, latest.isStreaming ?? false) : piece, latest.sources),
    );
  let rewrite = create();
  return (text, options = {}) => {
    if (!text.includes("[") && !text.includes("<")) return text;
    if (options.sources !== latest.sources) rewrite = create();
    latest = options;
    return rewrite(text, options.isStreaming ?? false);
  };
}

/** Writes an answer's citations as links, or as plain numbers where there is nothing to link to. Code stays as it is. */
export const formatCitations: CitationFormatter = (text, options) => createCitationFormatter()(text, options);
