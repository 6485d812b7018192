import { createStore } from "zustand/vanilla";

/** The most characters that a prompt may have. */
export const PROMPT_MAX_LENGTH = 4000;
/** Above and below the text of the composer's field. */
export const FIELD_PADDING_VERTICAL = 9;

const MAX_LINES = 5;
const MIN_LINES = 2;
const WINDOW_SHARE = 0.25;
/** The field already counts as full when it is this many lines below its greatest height. */
const OVERFLOW_TOLERANCE = 0.2;
/** A field that is higher than this many lines has more than one. */
const WRAPPED_LINES = 1.6;
/**
 * The text moves back beside the buttons when it is this many characters shorter than the longest one that fitted
 * there. Without the margin it would jump back and forth while the user types.
 */
const COLLAPSE_MARGIN = 4;

export type ComposerMetrics = { line: number; windowHeight: number };
/** The measured height of the field, with its padding, and the length of its text at that time. */
export type FieldReport = { height: number; length: number };

export type ComposerLayout = {
  metrics: ComposerMetrics;
  field: FieldReport | null;
  /** The text has more than one line, so it is above the buttons and not beside them. */
  isExpanded: boolean;
  /** The field has its greatest height, and longer text scrolls. */
  isOverflowing: boolean;
  /** The length of the longest text that has fitted beside the buttons. */
  narrowFit: number;
  isEditorOpen: boolean;
};

const heightOf = (lines: number, { line }: ComposerMetrics) => line * lines + 2 * FIELD_PADDING_VERTICAL;

export function maxFieldLines({ line, windowHeight }: ComposerMetrics): number {
  const fitting = Math.floor((windowHeight * WINDOW_SHARE - 2 * FIELD_PADDING_VERTICAL) / line);
  return Math.min(MAX_LINES, Math.max(MIN_LINES, fitting));
}

const isWrapped = ({ height, length }: FieldReport, metrics: ComposerMetrics) =>
  length > 0 && height > heightOf(WRAPPED_LINES, metrics);

/** The new layout after the field was measured. */
export function withField(layout: ComposerLayout, field: FieldReport): ComposerLayout {
  const { metrics, narrowFit, field: before } = layout;
  const { height, length } = field;
  const isOverflowing = length > 0 && height >= heightOf(maxFieldLines(metrics) - OVERFLOW_TOLERANCE, metrics);
  const next = { ...layout, field, isOverflowing };
  if (!layout.isExpanded) {
    if (isWrapped(field, metrics)) return { ...next, isExpanded: true };
    return { ...next, narrowFit: Math.max(narrowFit, length) };
  }
  if (length === 0) return { ...next, isExpanded: false, narrowFit: 0 };
  // A text with a line break doesn't fit beside the buttons, however short it is.
  if (isWrapped(field, metrics)) return next;
  // Nor does a text that has just wrapped there: its letters are wider than those of the text that fitted.
  const hasJustWrapped = before?.length === length && isWrapped(before, metrics);
  const fit = hasJustWrapped ? Math.min(narrowFit, length - 1) : narrowFit;
  return { ...next, narrowFit: fit, isExpanded: length > fit - COLLAPSE_MARGIN };
}

export function withMetrics(layout: ComposerLayout, changed: Partial<ComposerMetrics>): ComposerLayout {
  const metrics = { ...layout.metrics, ...changed };
  if (metrics.line === layout.metrics.line && metrics.windowHeight === layout.metrics.windowHeight) return layout;
  const next = { ...layout, metrics };
  return next.field ? withField(next, next.field) : next;
}

export const INITIAL_LAYOUT: ComposerLayout = {
  metrics: { line: 22, windowHeight: 800 },
  field: null,
  isExpanded: false,
  isOverflowing: false,
  narrowFit: 0,
  isEditorOpen: false,
};

type ComposerLayoutState = ComposerLayout & {
  reportField(field: FieldReport): void;
  setMetrics(changed: Partial<ComposerMetrics>): void;
  openEditor(): void;
  closeEditor(): void;
  /** For the empty field after a prompt is sent. */
  reset(): void;
};

export const createComposerLayout = () =>
  createStore<ComposerLayoutState>()((set) => ({
    ...INITIAL_LAYOUT,
    reportField: (field) => set((layout) => withField(layout, field)),
    setMetrics: (changed) => set((layout) => withMetrics(layout, changed)),
    openEditor: () => set({ isEditorOpen: true }),
    closeEditor: () => set({ isEditorOpen: false }),
    reset: () => set(({ metrics }) => ({ ...INITIAL_LAYOUT, metrics })),
  }));

/** The layout of one chat's composer. */
export type ComposerLayoutStore = ReturnType<typeof createComposerLayout>;
