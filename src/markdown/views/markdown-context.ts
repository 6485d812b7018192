import { createContext, useContext } from "react";

import type { TextVariant } from "@/design/text/text";

import type { Citation } from "../citations";

export type MarkdownSize = "default" | "compact";
export type MarkdownTone = "default" | "muted";

export type Measures = {
  body: string;
  /** The font size of normal text. */
  fontSize: number;
  code: string;
  /** For the levels 1 to 6. */
  headings: string[];
  headingFontSizes: number[];
  headingGaps: { above: number; below: number }[];
  lineHeight: number;
  /** Above a paragraph or a list. */
  paragraphGap: number;
  /** Above and below code, tables, quotes, pictures and formulas. */
  blockGap: number;
  blockPadding: number;
  blockRadius: number;
  ruleGap: number;
  markerGap: number;
  bulletSize: number;
  markerWidth: number;
  /** The width of a digit of a list's numbers. */
  digitWidth: number;
  itemGap: number;
  cellPadding: { x: number; y: number };
  characterWidth: number;
  checkboxSize: number;
};

const gaps = (pairs: [above: number, below: number][]) => pairs.map(([above, below]) => ({ above, below }));
const classes = (variants: TextVariant[]) => variants.map((variant) => `text-${variant}`);

export const MEASURES: Record<MarkdownSize, Measures> = {
  default: {
    body: "text-prose",
    fontSize: 16,
    code: "text-subhead",
    headings: classes(["title-2", "title-3", "body", "callout", "subhead", "footnote"]),
    headingFontSizes: [22, 20, 16, 15, 14, 13],
    headingGaps: gaps([
      [24, 8],
      [22, 8],
      [20, 6],
      [18, 6],
      [16, 4],
      [16, 4],
    ]),
    lineHeight: 26,
    paragraphGap: 10,
    blockGap: 12,
    blockPadding: 12,
    blockRadius: 12,
    ruleGap: 16,
    markerGap: 8,
    bulletSize: 5,
    markerWidth: 16,
    digitWidth: 9.5,
    itemGap: 4,
    cellPadding: { x: 10, y: 6 },
    characterWidth: 9.2,
    checkboxSize: 16,
  },
  compact: {
    body: "text-prose-footnote",
    fontSize: 13,
    code: "text-caption",
    headings: classes(["callout", "subhead", "subhead", "footnote", "footnote", "caption"]),
    headingFontSizes: [15, 14, 14, 13, 13, 12],
    headingGaps: gaps([
      [16, 6],
      [14, 6],
      [12, 4],
      [12, 4],
      [10, 4],
      [10, 4],
    ]),
    lineHeight: 20,
    paragraphGap: 6,
    blockGap: 8,
    blockPadding: 10,
    blockRadius: 10,
    ruleGap: 12,
    markerGap: 6,
    bulletSize: 4,
    markerWidth: 12,
    digitWidth: 8,
    itemGap: 2,
    cellPadding: { x: 8, y: 4 },
    characterWidth: 7.6,
    checkboxSize: 14,
  },
};

/** Adapts the measures that depend on the text size to the system's font scale. */
export function scaleMeasures(measures: Measures, fontScale: number): Measures {
  const { fontSize, headingFontSizes, lineHeight, digitWidth, characterWidth } = measures;
  return {
    ...measures,
    fontSize: fontSize * fontScale,
    headingFontSizes: headingFontSizes.map((size) => size * fontScale),
    lineHeight: lineHeight * fontScale,
    digitWidth: digitWidth * fontScale,
    characterWidth: characterWidth * fontScale,
  };
}

/** The colours of normal text, and of text that is fading in. */
export type ToneClasses = {
  text: string;
  fading: readonly [latest: string, before: string];
  /** Within a checked task, the tone of the text around it. */
  open?: ToneClasses;
};

export const TONES: Record<MarkdownTone | "done", ToneClasses> = {
  default: { text: "text-foreground", fading: ["text-foreground/30", "text-foreground/65"] },
  muted: { text: "text-muted-foreground", fading: ["text-muted-foreground/30", "text-muted-foreground/65"] },
  done: { text: "text-muted-foreground line-through", fading: ["", ""] },
};

/** What the views of a text share. */
export type MarkdownContext = {
  measures: Measures;
  tone: ToneClasses;
  citations: readonly Citation[];
  openLink: (address: string) => void;
};

const Context = createContext<MarkdownContext | null>(null);

export const MarkdownProvider = Context.Provider;

export function useMarkdownContext(): MarkdownContext {
  const context = useContext(Context);
  if (!context) throw new Error("useMarkdownContext needs a <ChatMarkdown> around it");
  return context;
}
