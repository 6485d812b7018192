import { createContext, useContext } from "react";

import type { TextVariant } from "@/design/text/text";

import type { Citation } from "../citations";

export type MarkdownSize = "default" | "compact";
export type MarkdownTone = "default" | "muted";

export type Measures = {
  body: string;
  /** The type size of running text. */
  letter: number;
  code: string;
  /** For the levels 1 to 6. */
  headings: string[];
  headingLetters: number[];
  headingGaps: { above: number; below: number }[];
  bodyLine: number;
  /** Above a paragraph or a list. */
  paragraphGap: number;
  /** Above and below code, tables, quotes, pictures and formulas. */
  blockGap: number;
  blockPadding: number;
  blockRadius: number;
  ruleGap: number;
  markerGap: number;
  bullet: number;
  markerWidth: number;
  /** The width of a digit of a list's numbers. */
  digitWidth: number;
  itemGap: number;
  cellPadding: { x: number; y: number };
  characterWidth: number;
  checkbox: number;
};

const gaps = (pairs: [above: number, below: number][]) => pairs.map(([above, below]) => ({ above, below }));
const classes = (variants: TextVariant[]) => variants.map((variant) => `text-${variant}`);

export const MEASURES: Record<MarkdownSize, Measures> = {
  default: {
    body: "text-prose",
    letter: 16,
    code: "text-subhead",
    headings: classes(["title-2", "title-3", "body", "callout", "subhead", "footnote"]),
    headingLetters: [22, 20, 16, 15, 14, 13],
    headingGaps: gaps([
      [24, 8],
      [22, 8],
      [20, 6],
      [18, 6],
      [16, 4],
      [16, 4],
    ]),
    bodyLine: 26,
    paragraphGap: 10,
    blockGap: 12,
    blockPadding: 12,
    blockRadius: 12,
    ruleGap: 16,
    markerGap: 8,
    bullet: 5,
    markerWidth: 16,
    digitWidth: 9.5,
    itemGap: 4,
    cellPadding: { x: 10, y: 6 },
    characterWidth: 9.2,
    checkbox: 16,
  },
  compact: {
    body: "text-prose-footnote",
    letter: 13,
    code: "text-caption",
    headings: classes(["callout", "subhead", "subhead", "footnote", "footnote", "caption"]),
    headingLetters: [15, 14, 14, 13, 13, 12],
    headingGaps: gaps([
      [16, 6],
      [14, 6],
      [12, 4],
      [12, 4],
      [10, 4],
      [10, 4],
    ]),
    bodyLine: 20,
    paragraphGap: 6,
    blockGap: 8,
    blockPadding: 10,
    blockRadius: 10,
    ruleGap: 12,
    markerGap: 6,
    bullet: 4,
    markerWidth: 12,
    digitWidth: 8,
    itemGap: 2,
    cellPadding: { x: 8, y: 4 },
    characterWidth: 7.6,
    checkbox: 14,
  },
};

/** The measures beside letters that the system enlarges. */
export function enlarge(measures: Measures, fontScale: number): Measures {
  const { letter, headingLetters, bodyLine, digitWidth, characterWidth } = measures;
  return {
    ...measures,
    letter: letter * fontScale,
    headingLetters: headingLetters.map((size) => size * fontScale),
    bodyLine: bodyLine * fontScale,
    digitWidth: digitWidth * fontScale,
    characterWidth: characterWidth * fontScale,
  };
}

/** The colour of running text, and of text that is fading in. */
export type ToneClasses = { text: string; fresh: readonly [latest: string, before: string] };

export const TONES: Record<MarkdownTone | "done", ToneClasses> = {
  default: { text: "text-foreground", fresh: ["text-foreground/30", "text-foreground/65"] },
  muted: { text: "text-muted-foreground", fresh: ["text-muted-foreground/30", "text-muted-foreground/65"] },
  done: { text: "text-muted-foreground line-through", fresh: ["", ""] },
};

/** What every part of a text needs to know about the whole. It changes when the size or the tone does. */
export type MarkdownLook = {
  measures: Measures;
  tone: ToneClasses;
  citations: readonly Citation[];
  openLink: (address: string) => void;
};

const LookContext = createContext<MarkdownLook | null>(null);

export const LookProvider = LookContext.Provider;

export function useLook(): MarkdownLook {
  const look = useContext(LookContext);
  if (!look) throw new Error("Markdown is drawn by <ChatMarkdown>");
  return look;
}
