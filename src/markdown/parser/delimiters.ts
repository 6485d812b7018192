import { isVisible, plainText, type Span, type SpanStyle } from "../document";
import { characterAfter, characterBefore } from "./characters";

/** Signs such as "**" that may open or close a style, in a row of their own. */
export type DelimiterRun = { kind: "run"; sign: string; length: number; canOpen: boolean; canClose: boolean };
export type Tag = { kind: "tag"; name: string; isClosing: boolean; source: string };
export type Piece = DelimiterRun | Tag | { kind: "spans"; spans: readonly Span[]; depth: number };

/** Styles within styles beyond this are left out: nobody could tell them apart. */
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
const LINE_TAGS = new Set(["div", "li", "ol", "p", "ul"]);
/** Tags that only arrange what they hold. */
const SILENT_TAGS = new Set(["a", "big", "center", "details", "font", "small", "span", "summary"]);

export const isKnownTag = (name: string): boolean =>
  Object.hasOwn(TAG_STYLES, name) || CODE_TAGS.has(name) || LINE_TAGS.has(name) || SILENT_TAGS.has(name);

/** The signs that end a sentence or what a sentence holds: after them, a run closes even beside a letter. */
const ENDING = /^[.,:;!?…%)\]}"'”’»]$/;

/**
 * Reads the signs at a place by the standard's rules, with the amendments for languages that are written without
 * blanks: there, punctuation marks beside the signs say nothing.
 */
export function readDelimiterRun(text: string, start: number, end: number): DelimiterRun {
  const sign = text[start]!;
  const before = characterBefore(text, start);
  const after = characterAfter(text, end);
  // "2*3*4" multiplies.
  if (sign === "*" && end - start === 1 && /\d/.test(before.character) && /\d/.test(after.character)) {
    return { kind: "run", sign, length: 1, canOpen: false, canClose: false };
  }
  const isBeforeMark = before.isPunctuation && !before.isCjk;
  const isAfterMark = after.isPunctuation && !after.isCjk;
  const opens = !after.isSpace && (!isAfterMark || before.isSpace || isBeforeMark || before.isCjk);
  const closes = !before.isSpace && (!isBeforeMark || after.isSpace || isAfterMark || after.isCjk);
  const run = { kind: "run", sign, length: end - start } as const;
  if (sign === "_" || sign === "=") {
    return {
      ...run,
      canOpen: opens && (!closes || before.isPunctuation || (sign === "=" && before.isCjk)),
      canClose: closes && (!opens || after.isPunctuation || (sign === "=" && after.isCjk)),
    };
  }
  const endsSentence = end - start > 1 && ENDING.test(before.character) && !after.isSpace;
  return { ...run, canOpen: opens, canClose: closes || endsSentence };
}

/** What stands after an opening sign or tag that has not been closed yet. */
type Level = {
  opener: DelimiterRun | Tag | null;
  spans: Span[];
  depth: number;
  /** The items of the list that the opener begins. */
  itemCount?: number;
  /** What follows stands on a new line. */
  endsLine?: boolean;
};

const textOf = (piece: DelimiterRun | Tag): string =>
  piece.kind === "tag" ? piece.source : piece.sign.repeat(piece.length);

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

function isPair(opener: DelimiterRun, closer: DelimiterRun): boolean {
  if (opener.sign !== closer.sign) return false;
  const isAmbiguous = opener.canClose || closer.canOpen;
  return (
    !isAmbiguous || (opener.length + closer.length) % 3 !== 0 || (opener.length % 3 === 0 && closer.length % 3 === 0)
  );
}

const styleOf = (sign: string, length: number): SpanStyle => {
  if (sign === "~") return "strike";
  if (sign === "=") return "highlight";
  return length === 2 ? "strong" : "emphasis";
};

export type DelimiterOptions = {
  /** More text may follow, so what is open at the end counts as closed there. */
  isStreaming: boolean;
  /** The text is HTML: its tags arrange it also where their other half stands elsewhere. */
  isHtml: boolean;
};

class DelimiterMatcher {
  private readonly levels: Level[] = [{ opener: null, spans: [], depth: 0 }];
  /** Below this level there is no opener for a kind of closer, so that no stretch is searched twice. */
  private readonly searched = new Map<string, number>();
  /** Something has been left as it was written. */
  isLoose = false;

  constructor(private readonly options: DelimiterOptions) {}

  add(piece: Piece): void {
    if (piece.kind === "spans") {
      const level = this.levels.at(-1)!;
      if (level.endsLine) {
        if (!piece.spans.some(isVisible)) return;
        addText(level.spans, "\n");
        level.endsLine = false;
      }
      addSpans(level.spans, piece.spans);
      level.depth = Math.max(level.depth, piece.depth);
    } else if (piece.kind === "tag") this.addTag(piece);
    else this.addRun(piece);
  }

  finish(): { spans: Span[]; depth: number; isLoose: boolean } {
    if (this.options.isStreaming && this.levels.length <= MOST_NESTING) {
      while (this.levels.length > 1) this.endLevel(this.levels.length - 1);
    } else this.flatten(1);
    const [{ spans, depth }] = this.levels as [Level];
    return { spans, depth, isLoose: this.isLoose };
  }

  private write(piece: DelimiterRun | Tag): void {
    this.isLoose = true;
    // A lone "<sup>" is what is left of a citation.
    const isUnseen = piece.kind === "tag" && (this.options.isHtml || piece.name === "sup");
    if (!isUnseen) addText(this.levels.at(-1)!.spans, textOf(piece));
  }

  /** Puts the levels from one on into the level below, with their openers as they were written. */
  private flatten(from: number): void {
    for (const { opener, spans, depth } of this.cutAt(from)) {
      if (opener) this.write(opener);
      this.add({ kind: "spans", spans, depth });
    }
  }

  private cutAt(from: number): Level[] {
    for (const [kind, level] of this.searched) if (level > from) this.searched.set(kind, from);
    return this.levels.splice(from);
  }

  /** Takes out the level of an opener that is closed now. */
  private take(index: number): Level {
    this.flatten(index + 1);
    return this.cutAt(index)[0]!;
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
    else if (LINE_TAGS.has(name)) this.addLine(spans, depth, name === "li");
    else this.add({ kind: "spans", spans, depth });
  }

  private addLine(spans: readonly Span[], depth: number, isItem: boolean): void {
    const level = this.levels.at(-1)!;
    if (level.spans.some(isVisible)) level.endsLine = true;
    else level.spans = [];
    let marker = "";
    if (isItem) {
      level.itemCount = (level.itemCount ?? 0) + 1;
      marker = level.opener?.kind === "tag" && level.opener.name === "ol" ? `${level.itemCount}. ` : "• ";
    }
    this.add({ kind: "spans", spans: [{ kind: "text", text: marker }, ...spans], depth });
    level.endsLine = true;
  }

  /** Closes what the arriving end of a text leaves open. */
  private endLevel(index: number): void {
    const level = this.levels[index]!;
    const opener = level.opener!;
    // A single sign between letters is more often none: "2*3".
    const isDoubtful = opener.kind === "run" && opener.length === 1 && opener.canClose;
    if (isDoubtful || (opener.kind === "run" && opener.length > 3)) return this.flatten(index);
    this.cutAt(index);
    if (opener.kind === "tag") this.closeTag(opener.name, level);
    else {
      const inner: Span[] = opener.length === 3 ? [{ kind: "emphasis", spans: level.spans }] : level.spans;
      this.wrap(inner, level.depth, (spans) => ({ kind: styleOf(opener.sign, Math.min(opener.length, 2)), spans }));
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
      return this.closeTag(tag.name, this.take(index));
    }
    this.searched.set(key, this.levels.length);
    this.write(tag);
  }

  private findOpener(closer: DelimiterRun): number {
    const key = `${closer.sign}${closer.length % 3}${closer.canOpen}`;
    const lowest = this.searched.get(key) ?? 1;
    for (let index = this.levels.length - 1; index >= lowest; index--) {
      const { opener } = this.levels[index]!;
      if (opener?.kind === "run" && isPair(opener, closer)) return index;
    }
    this.searched.set(key, this.levels.length);
    return -1;
  }

  private addRun(run: DelimiterRun): void {
    let left = run.length;
    while (run.canClose && left > 0) {
      const index = this.findOpener({ ...run, length: left });
      if (index < 0) break;
      const level = this.take(index);
      const opener = level.opener as DelimiterRun;
      const used = Math.min(opener.length, left, 2);
      const rest = opener.length - used;
      if (rest > 0) this.levels.push({ opener: { ...opener, length: rest }, spans: [], depth: 0 });
      const kind = styleOf(run.sign, used);
      this.wrap(level.spans, level.depth, (spans) => ({ kind, spans }));
      left -= used;
    }
    if (left === 0) return;
    const rest = { ...run, length: left };
    if (run.canOpen) this.levels.push({ opener: rest, spans: [], depth: 0 });
    else this.write(rest);
  }
}

/** Finds the signs and tags that belong together, and styles what stands between them. */
export function matchDelimiters(pieces: readonly Piece[], options: DelimiterOptions) {
  const pairing = new DelimiterMatcher(options);
  for (const piece of pieces) pairing.add(piece);
  return pairing.finish();
}
