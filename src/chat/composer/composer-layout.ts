import { createStore } from "zustand/vanilla";

/** The most characters that the composer and its full-screen editor take in. */
export const PROMPT_MAX_LENGTH = 4000;
/** Above and below the text of the composer's field. */
export const FIELD_PADDING_VERTICAL = 9;

const MAX_LINES = 5;
const MIN_LINES = 2;
const WINDOW_SHARE = 0.25;
/** So many lines short of the most, the field already counts as full. */
const OVERFLOW_TOLERANCE = 0.2;
/** A field of more lines than this has wrapped. */
const WRAPPED_LINES = 1.6;
/** So many characters below the longest text that fitted, two rows become one again. */
const COLLAPSE_MARGIN = 4;

export type ComposerMetrics = { line: number; windowHeight: number };
/** The field as laid out, its padding included, and the length of the text at that time. */
export type FieldReport = { height: number; length: number };

export type ComposerLayout = {
  metrics: ComposerMetrics;
  field: FieldReport | null;
  /** The text wrapped: it has a row of its own above the buttons. */
  isExpanded: boolean;
  /** The field shows its most lines. */
  isOverflowing: boolean;
  /** The longest text that fitted beside the buttons. */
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

/** The layout after the field was laid out. */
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
  // With a line break it would wrap beside the buttons again, however short it is.
  if (isWrapped(field, metrics)) return next;
  // So would a text that has just done so: its letters are wider than those that fitted.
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
  /** After a send: the collapsed layout. The measured line and window stay. */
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

/** Lays out the composer of one chat. */
export type ComposerLayoutStore = ReturnType<typeof createComposerLayout>;
