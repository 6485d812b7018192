import { isVisible, plainText, type Span, type SpanStyle } from "../document";
import { characterAfter, characterBefore } from "./characters";

/** Equal characters in a row, such as "**", that may open or close a style. */
export type DelimiterRun = { kind: "run"; character: string; length: number; canOpen: boolean; canClose: boolean };
export type Tag = { kind: "tag"; name: string; isClosing: boolean; source: string };
export type Piece = DelimiterRun | Tag | { kind: "spans"; spans: readonly Span[]; depth: number };

/** Styles that are nested more deeply are dropped, which limits how deep the views nest. */
const MOST_NESTING = 12;

const TAG_STYLES: Record<string, SpanStyle> = {
  b: "strong",
  strong: "strong",
  i: "emphasis",
  em: "emphasis",
  u: "underline",
  ins: "underline",
  s: "strike",
  del: "strike",
  strike: "strike",
  h1: "strong",
  h2: "strong",
  h3: "strong",
  h4: "strong",
  h5: "strong",
  h6: "strong",
  mark: "highlight",
  sup: "superscript",
  sub: "subscript",
};
const CODE_TAGS = new Set(["code", "kbd", "samp", "tt"]);
/** Their content begins on a new line. */
const BLOCK_TAGS = new Set(["div", "li", "ol", "p", "ul"]);
/** Only their content is shown. */
const UNSTYLED_TAGS = new Set(["a", "big", "center", "details", "font", "small", "span", "summary"]);

export const isKnownTag = (name: string): boolean =>
  Object.hasOwn(TAG_STYLES, name) || CODE_TAGS.has(name) || BLOCK_TAGS.has(name) || UNSTYLED_TAGS.has(name);

/** After these, a run closes a style even before a letter, which the standard forbids: "**Note:**this". */
const ENDING = /^[.,:;!?…%)\]}"'”’»]$/;

/**
 * Decides by CommonMark's rules whether a run can open or close a style. One exception: in languages without spaces,
 * punctuation beside the run doesn't count.
 */
export function readDelimiterRun(text: string, start: number, end: number): DelimiterRun {
  const character = text[start]!;
  const before = characterBefore(text, start);
  const after = characterAfter(text, end);
  // "2*3*4" multiplies.
  if (character === "*" && end - start === 1 && /\d/.test(before.character) && /\d/.test(after.character)) {
    return { kind: "run", character, length: 1, canOpen: false, canClose: false };
  }
  const isBeforeMark = before.isPunctuation && !before.isCjk;
  const isAfterMark = after.isPunctuation && !after.isCjk;
  const opens = !after.isSpace && (!isAfterMark || before.isSpace || isBeforeMark || before.isCjk);
  const closes = !before.isSpace && (!isBeforeMark || after.isSpace || isAfterMark || after.isCjk);
  const run = { kind: "run", character, length: end - start } as const;
  if (character === "_" || character === "=") {
    return {
      ...run,
      canOpen: opens && (!closes || before.isPunctuation || (character === "=" && before.isCjk)),
      canClose: closes && (!opens || after.isPunctuation || (character === "=" && after.isCjk)),
    };
  }
  const endsSentence = end - start > 1 && ENDING.test(before.character) && !after.isSpace;
  return { ...run, canOpen: opens, canClose: closes || endsSentence };
}

/** What follows an opening delimiter or tag that has not been closed yet. */
type Level = {
  opener: DelimiterRun | Tag | null;
  spans: Span[];
  depth: number;
  /** The number of list items so far, if the opener is a list. */
  itemCount?: number;
  /** Whether a line break comes before the next text. */
  needsLineBreak?: boolean;
};

const textOf = (piece: DelimiterRun | Tag): string =>
  piece.kind === "tag" ? piece.source : piece.character.repeat(piece.length);

function addText(spans: Span[], text: string): void {
  const last = spans.at(-1);
  if (last?.kind === "text") spans[spans.length - 1] = { kind: "text", text: last.text + text };
  else if (text) spans.push({ kind: "text", text });
}

function addSpans(spans: Span[], more: readonly Span[]): void {
  for (const span of more) {
    if (span.kind === "text") addText(spans, span.text);
    else spans.push(span);
  }
}

function canMatch(opener: DelimiterRun, closer: DelimiterRun): boolean {
  if (opener.character !== closer.character) return false;
  const isAmbiguous = opener.canClose || closer.canOpen;
  return (
    !isAmbiguous || (opener.length + closer.length) % 3 !== 0 || (opener.length % 3 === 0 && closer.length % 3 === 0)
  );
}

const styleOf = (character: string, length: number): SpanStyle => {
  if (character === "~") return "strike";
  if (character === "=") return "highlight";
  return length === 2 ? "strong" : "emphasis";
};

export type DelimiterOptions = {
  /** More text may follow, so styles that are open at the end are shown as if they were closed there. */
  isStreaming: boolean;
  /** The text is part of an HTML block. Tags without a partner are hidden, since it may be in another part. */
  isHtml: boolean;
};

class DelimiterMatcher {
  private readonly levels: Level[] = [{ opener: null, spans: [], depth: 0 }];
  /** For each kind of closer, the level below which no opener is left, so that no level is searched twice. */
  private readonly searched = new Map<string, number>();
  /** Whether some delimiter or tag was added as plain text. */
  hasUnmatched = false;

  constructor(private readonly options: DelimiterOptions) {}

  add(piece: Piece): void {
    if (piece.kind === "spans") {
      const level = this.levels.at(-1)!;
      if (level.needsLineBreak) {
        if (!piece.spans.some(isVisible)) return;
        addText(level.spans, "\n");
        level.needsLineBreak = false;
      }
      addSpans(level.spans, piece.spans);
      level.depth = Math.max(level.depth, piece.depth);
    } else if (piece.kind === "tag") this.addTag(piece);
    else this.addRun(piece);
  }

  finish(): { spans: Span[]; depth: number; hasUnmatched: boolean } {
    if (this.options.isStreaming && this.levels.length <= MOST_NESTING) {
      while (this.levels.length > 1) this.endLevel(this.levels.length - 1);
    } else this.flatten(1);
    const [{ spans, depth }] = this.levels as [Level];
    return { spans, depth, hasUnmatched: this.hasUnmatched };
  }

  private addAsText(piece: DelimiterRun | Tag): void {
    this.hasUnmatched = true;
    // A "<sup>" without a partner is the rest of a citation.
    const isUnseen = piece.kind === "tag" && (this.options.isHtml || piece.name === "sup");
    if (!isUnseen) addText(this.levels.at(-1)!.spans, textOf(piece));
  }

  /** Turns the openers from a level on into plain text, and adds their content to the level below. */
  private flatten(from: number): void {
    for (const { opener, spans, depth } of this.removeLevels(from)) {
      if (opener) this.addAsText(opener);
      this.add({ kind: "spans", spans, depth });
    }
  }

  private removeLevels(from: number): Level[] {
    for (const [kind, level] of this.searched) if (level > from) this.searched.set(kind, from);
    return this.levels.splice(from);
  }

  /** Removes the level whose opener has found its closer. */
  private takeLevel(index: number): Level {
    this.flatten(index + 1);
    return this.removeLevels(index)[0]!;
  }

  private wrap(spans: Span[], depth: number, toSpan: (spans: Span[]) => Span): void {
    if (spans.length === 0) return;
    const isTooDeep = depth >= MOST_NESTING;
    this.add({ kind: "spans", spans: isTooDeep ? spans : [toSpan(spans)], depth: isTooDeep ? depth : depth + 1 });
  }

  private closeTag(name: string, { spans, depth }: Level): void {
    const kind = TAG_STYLES[name];
    if (kind) this.wrap(spans, depth, (held) => ({ kind, spans: held }));
    else if (CODE_TAGS.has(name)) this.wrap(spans, depth, (held) => ({ kind: "code", text: plainText(held) }));
    else if (BLOCK_TAGS.has(name)) this.addLine(spans, depth, name === "li");
    else this.add({ kind: "spans", spans, depth });
  }

  private addLine(spans: readonly Span[], depth: number, isItem: boolean): void {
    const level = this.levels.at(-1)!;
    if (level.spans.some(isVisible)) level.needsLineBreak = true;
    else level.spans = [];
    let marker = "";
    if (isItem) {
      level.itemCount = (level.itemCount ?? 0) + 1;
      marker = level.opener?.kind === "tag" && level.opener.name === "ol" ? `${level.itemCount}. ` : "• ";
    }
    this.add({ kind: "spans", spans: [{ kind: "text", text: marker }, ...spans], depth });
    level.needsLineBreak = true;
  }

  /** Closes a level at the end of a streaming text. */
  private endLevel(index: number): void {
    const level = this.levels[index]!;
    const opener = level.opener!;
    // A single character between letters is more likely plain text: "2*3".
    const isDoubtful = opener.kind === "run" && opener.length === 1 && opener.canClose;
    if (isDoubtful || (opener.kind === "run" && opener.length > 3)) return this.flatten(index);
    this.removeLevels(index);
    if (opener.kind === "tag") this.closeTag(opener.name, level);
    else {
      const inner: Span[] = opener.length === 3 ? [{ kind: "emphasis", spans: level.spans }] : level.spans;
      this.wrap(inner, level.depth, (spans) => ({
        kind: styleOf(opener.character, Math.min(opener.length, 2)),
        spans,
      }));
    }
  }

  private addTag(tag: Tag): void {
    if (!tag.isClosing) {
      this.levels.push({ opener: tag, spans: [], depth: 0 });
      return;
    }
    const key = `</${tag.name}>`;
    const lowest = this.searched.get(key) ?? 1;
    for (let index = this.levels.length - 1; index >= lowest; index--) {
      const { opener } = this.levels[index]!;
      if (opener?.kind !== "tag" || opener.name !== tag.name) continue;
      return this.closeTag(tag.name, this.takeLevel(index));
    }
    this.searched.set(key, this.levels.length);
    this.addAsText(tag);
  }

  private findOpener(closer: DelimiterRun): number {
    const key = `${closer.character}${closer.length % 3}${closer.canOpen}`;
    const lowest = this.searched.get(key) ?? 1;
    for (let index = this.levels.length - 1; index >= lowest; index--) {
      const { opener } = this.levels[index]!;
      if (opener?.kind === "run" && canMatch(opener, closer)) return index;
    }
    this.searched.set(key, this.levels.length);
    return -1;
  }

  private addRun(run: DelimiterRun): void {
    let left = run.length;
    while (run.canClose && left > 0) {
      const index = this.findOpener({ ...run, length: left });
      if (index < 0) break;
      const level = this.takeLevel(index);
      const opener = level.opener as DelimiterRun;
      const used = Math.min(opener.length, left, 2);
      const rest = opener.length - used;
      if (rest > 0) this.levels.push({ opener: { ...opener, length: rest }, spans: [], depth: 0 });
      const kind = styleOf(run.character, used);
      this.wrap(level.spans, level.depth, (spans) => ({ kind, spans }));
      left -= used;
    }
    if (left === 0) return;
    const rest = { ...run, length: left };
    if (run.canOpen) this.levels.push({ opener: rest, spans: [], depth: 0 });
    else this.addAsText(rest);
  }
}

/** Finds the delimiters and tags that belong together, and styles the text between them. */
export function matchDelimiters(pieces: readonly Piece[], options: DelimiterOptions) {
  const matcher = new DelimiterMatcher(options);
  for (const piece of pieces) matcher.add(piece);
  return matcher.finish();
}
