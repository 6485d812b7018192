import { hasFormula, plainText, type Span } from "./document";

export type Citation = { url: string; title?: string };

const ADDRESS = /^cite:(\d+)$/;

export const isCitation = (address: string): boolean => ADDRESS.test(address);

/** The source of a citation's link: "cite:2" is the second one. */
export const findCitation = (address: string, citations: readonly Citation[]): Citation | undefined =>
  citations[Number(ADDRESS.exec(address)?.[1]) - 1];

/** The label of a citation for screen readers: its number and the name of the source. */
export function spokenCitation(address: string, shown: string, citations: readonly Citation[]): string | undefined {
  const source = findCitation(address, citations);
  return source && `${shown.trim()} ${source.title || source.url}`;
}

const addSourceNames = (spans: readonly Span[], citations: readonly Citation[]): Span[] =>
  spans.map((span) => {
    if (!("spans" in span)) return span;
    const name = span.kind === "link" && spokenCitation(span.url, plainText(span.spans), citations);
    return { ...span, spans: name ? [{ kind: "text", text: ` ${name}` }] : addSourceNames(span.spans, citations) };
  });

type SpokenTextOptions = { citations: readonly Citation[]; /** For a table's cell. */ columnName?: string };

/**
 * The label for texts that a screen reader can't read properly by itself: with formulas or citations, or in a table.
 */
export function spokenText(spans: readonly Span[], { citations, columnName }: SpokenTextOptions): string | undefined {
  const shown = plainText(spans);
  const text = citations.length > 0 ? plainText(addSourceNames(spans, citations)) : shown;
  if (columnName) return `${columnName}: ${text}`;
  return text !== shown || hasFormula(spans) ? text : undefined;
}
