import { formulaToText } from "./formulas/formula-text";

/** A run of text within a block. */
export type Span =
  | { kind: "text"; text: string }
  | { kind: "code"; text: string }
  /** A formula as it is written in TeX, of which more may be on its way. */
  | { kind: "math"; text: string; isDisplay: boolean; isUnfinished?: boolean }
  /** Text that has just arrived; of age 0 with the latest update, of age 1 with the one before. */
  | { kind: "fading"; age: 0 | 1; text: string }
  | { kind: "image"; url: string; label: string }
  | { kind: "link"; url: string; spans: Span[] }
  | { kind: SpanStyle; spans: Span[] };

export type SpanStyle = "strong" | "emphasis" | "strike" | "underline" | "highlight" | "superscript" | "subscript";

export type ListItem = {
  /** For an item of a task list: whether it is done. */
  isDone?: boolean;
  /** A blank line stands before it. */
  isSpaced: boolean;
  blocks: Block[];
};

export type TableRow = { cells: Span[][] };
export type CellAlignment = "left" | "center" | "right";

export type Block =
  /** One that goes on from the paragraph above stands right below it. */
  | { kind: "paragraph"; spans: Span[]; continues?: boolean }
  | { kind: "heading"; level: number; spans: Span[] }
  | { kind: "code"; language: string; text: string }
  | { kind: "math"; text: string; isUnfinished?: boolean }
  /** A press on it may lead somewhere. */
  | { kind: "image"; url: string; label: string; target?: string }
  | { kind: "quote"; blocks: Block[] }
  | { kind: "list"; firstNumber?: number; items: ListItem[] }
  | { kind: "table"; alignments: CellAlignment[]; header: TableRow; rows: TableRow[] }
  | { kind: "rule" };

export const isVisible = (span: Span): boolean => span.kind !== "text" || span.text.trim() !== "";

/** What the reader sees of some spans, without any markup, and with formulas in words. */
export function plainText(spans: readonly Span[]): string {
  return spans
    .map((span) => {
      if (span.kind === "math") return formulaToText(span.text);
      if ("text" in span) return span.text;
      return "spans" in span ? plainText(span.spans) : span.label;
    })
    .join("");
}

const FIRST_LETTER = /\p{L}/u;
const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/;

/** Whether a text begins with a word that runs from right to left. */
export function startsAtRight(spans: readonly Span[]): boolean {
  const letter = FIRST_LETTER.exec(plainText(spans));
  return letter !== null && RIGHT_TO_LEFT.test(letter[0]);
}

export function isRightToLeft([first]: readonly Block[]): boolean {
  if (first?.kind === "list") return isRightToLeft(first.items[0]?.blocks ?? []);
  if (first?.kind === "quote") return isRightToLeft(first.blocks);
  if (first?.kind === "table") return startsAtRight(first.header.cells.flat());
  return first !== undefined && "spans" in first && startsAtRight(first.spans);
}

export const hasFormula = (spans: readonly Span[]): boolean =>
  spans.some((span) => span.kind === "math" || ("spans" in span && hasFormula(span.spans)));
