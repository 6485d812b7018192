import { hasFormula, plainText, type Span } from "./document";

export type Citation = { url: string; title?: string };

const ADDRESS = /^cite:(\d+)$/;

export const isCitation = (address: string): boolean => ADDRESS.test(address);

/** The source that a link stands for: "cite:2" names the second. */
export const findCitation = (address: string, citations: readonly Citation[]): Citation | undefined =>
  citations[Number(ADDRESS.exec(address)?.[1]) - 1];

/** What a screen reader says for a citation: its number alone would tell nothing. */
export function spokenCitation(address: string, shown: string, citations: readonly Citation[]): string | undefined {
  const source = findCitation(address, citations);
  return source && `${shown.trim()} ${source.title || source.url}`;
}

const nameCitations = (spans: readonly Span[], citations: readonly Citation[]): Span[] =>
  spans.map((span) => {
    if (!("spans" in span)) return span;
    const name = span.kind === "link" && spokenCitation(span.url, plainText(span.spans), citations);
    return { ...span, spans: name ? [{ kind: "text", text: ` ${name}` }] : nameCitations(span.spans, citations) };
  });

type Surroundings = { citations: readonly Citation[]; /** Of the table's column. */ columnName?: string };

/** What a phone says in the place of a text that it can't read out as it is: formulas, citations, a table's cells. */
export function spokenText(spans: readonly Span[], { citations, columnName }: Surroundings): string | undefined {
  const shown = plainText(spans);
  const text = citations.length > 0 ? plainText(nameCitations(spans, citations)) : shown;
  if (columnName) return `${columnName}: ${text}`;
  return text !== shown || hasFormula(spans) ? text : undefined;
}
