import { formulaToText } from "./formulas/formula-text";

/** A run of text within a block. */
export type Span =
  | { kind: "text"; text: string }
  | { kind: "code"; text: string }
  /** A formula in TeX. `isUnfinished` means that its end has not arrived yet. */
  | { kind: "formula"; text: string; isDisplay: boolean; isUnfinished?: boolean }
  /** Text that is fading in. Age 0 arrived with the latest update, age 1 with the one before. */
  | { kind: "fading"; age: 0 | 1; text: string }
  | { kind: "image"; url: string; label: string }
  | { kind: "link"; url: string; spans: Span[] }
  | { kind: SpanStyle; spans: Span[] };

export type SpanStyle = "strong" | "emphasis" | "strike" | "underline" | "highlight" | "superscript" | "subscript";

export type ListItem = {
  /** Whether the item's checkbox is checked. Undefined for items without one. */
  isDone?: boolean;
  /** Whether an empty line comes before it. */
  isSpaced: boolean;
  blocks: Block[];
};

export type TableRow = { cells: Span[][] };
export type CellAlignment = "left" | "center" | "right";

export type Block =
  /** With `continues`, it is the next piece of the same paragraph, without a gap. */
  | { kind: "paragraph"; spans: Span[]; continues?: boolean }
  | { kind: "heading"; level: number; spans: Span[] }
  | { kind: "code"; language: string; text: string }
  | { kind: "formula"; text: string; isUnfinished?: boolean }
  /** `target` is the address that a press opens. */
  | { kind: "image"; url: string; label: string; target?: string }
  | { kind: "quote"; blocks: Block[] }
  | { kind: "list"; firstNumber?: number; items: ListItem[] }
  | { kind: "table"; alignments: CellAlignment[]; header: TableRow; rows: TableRow[] }
  | { kind: "rule" };

export const isVisible = (span: Span): boolean => span.kind !== "text" || span.text.trim() !== "";

/** The text of spans without markup. Formulas are written in plain characters. */
export function plainText(spans: readonly Span[]): string {
  return spans
    .map((span) => {
      if (span.kind === "formula") return formulaToText(span.text);
      if ("text" in span) return span.text;
      return "spans" in span ? plainText(span.spans) : span.label;
    })
    .join("");
}

const FIRST_LETTER = /\p{L}/u;
const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/;

/** Skips formulas, whose letters are Latin or Greek in every language. */
function firstLetter(spans: readonly Span[]): string | undefined {
  for (const span of spans) {
    if (span.kind === "formula") continue;
    const letter = "spans" in span ? firstLetter(span.spans) : FIRST_LETTER.exec(plainText([span]))?.[0];
    if (letter) return letter;
  }
}

/** Whether the first letter belongs to a language that is written from right to left. */
export const startsRightToLeft = (spans: readonly Span[]): boolean => RIGHT_TO_LEFT.test(firstLetter(spans) ?? "");

export function isRightToLeft(blocks: readonly Block[]): boolean {
  const first = blocks.find(({ kind }) => kind !== "formula");
  if (first?.kind === "list") return isRightToLeft(first.items[0]?.blocks ?? []);
  if (first?.kind === "quote") return isRightToLeft(first.blocks);
  if (first?.kind === "table") return startsRightToLeft(first.header.cells.flat());
  return first !== undefined && "spans" in first && startsRightToLeft(first.spans);
}

export const hasFormula = (spans: readonly Span[]): boolean =>
  spans.some((span) => span.kind === "formula" || ("spans" in span && hasFormula(span.spans)));
