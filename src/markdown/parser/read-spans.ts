import { plainText, type Span } from "../document";
import { isWrittenWithoutSpaces } from "./characters";
import { isPartialCitation, readCitations } from "./citation-marks";
import { findCodeEnd } from "./code-spans";
import { isKnownTag, matchDelimiters, readDelimiterRun, type DelimiterOptions, type Piece } from "./delimiters";
import { decodeEntities, REFERENCE_HERE } from "./entities";
import { readFormula, readPartialFormula } from "./formulas";
import { createForwardSearch } from "./forward-search";
import {
  canBeOpened,
  isPartialTarget,
  labelOf,
  readBareAddress,
  readMail,
  readTarget,
  type LinkTargets,
} from "./links";
import { matchAt } from "./match-at";
import { readAttributes } from "./tag-attributes";

/** Where markup or a bare address may begin. */
const SPECIAL = /[\\`*_~[\]<&$\n@]|==+|!\[|https?:\/\/|www\./g;
const ESCAPED = /[!-/:-@[-`{-~]/;
const TAG = /<(\/?)([a-zA-Z][a-zA-Z0-9-]*)(?:[\s/][^<>]*)?>/y;
const ADDRESS_IN_BRACKETS = /<((?:https?|mailto|ftp|tel):[^\s<>]*)>/y;
const MAIL_IN_BRACKETS = /<([\w.!#$%&'*+/=?^`{|}~-]+@[a-zA-Z0-9][a-zA-Z0-9.-]*)>/y;
const FOOTNOTE_MARK = /\[\^([^\]\s]{1,20})\]/y;

/** Markup at the end of a streaming text that is still incomplete. It is hidden until the rest has arrived. */
const PARTIAL_MARKUP = [
  /<\/?(?:[a-zA-Z][^<>\n]{0,80})?$/,
  /&#?[a-zA-Z0-9]{0,8}$/,
  /\\$/,
  /(?:\*{1,3}|_{1,3}|~{1,2}|={1,2}|!?\[|\[\^[^\]\s]{0,20}|(?<=^|[\s(["'*_/\u0100-\uffff])\$ ?[a-zA-Z]{0,2} ?[=_]?|\${2,})$/,
];

/** Looks at the last characters only, so that a long text takes no longer. */
function withoutPartialMarkup(text: string): string {
  const start = Math.max(0, text.length - 100);
  return text.slice(0, start) + PARTIAL_MARKUP.reduce((end, pattern) => end.replace(pattern, ""), text.slice(start));
}

export type SpanOptions = Partial<DelimiterOptions> & {
  targets?: LinkTargets;
  /** Shows the line breaks within a paragraph as spaces, for files whose lines were wrapped. */
  joinsLines?: boolean;
  /** No more of the text will follow, so marks and formulas that are incomplete at its end are shown as text. */
  isCut?: boolean;
};

/** Each formula is drawn as a view of its own. A paragraph with thousands of them would block the app. */
const MOST_FORMULAS = 200;

/** Only the last open brackets can begin a link. Comparing all of them with the known links would take seconds. */
const MOST_BRACKETS = 20;

type Bracket = { index: number; start: number; isImage: boolean };

function endOfRun(text: string, start: number): number {
  let end = start + 1;
  while (text[end] === text[start]) end++;
  return end;
}

function withoutLinks(span: Span): Span[] {
  if (!("spans" in span)) return [span];
  const spans = span.spans.flatMap(withoutLinks);
  return span.kind === "link" ? spans : [{ ...span, spans }];
}

class SpanReader {
  private readonly findNext;
  private pieces: Piece[] = [];
  private brackets: Bracket[] = [];
  /** The number of pieces up to the last link. A bracket before it can't begin a link: links don't nest. */
  private linkEnd = 0;
  private formulaCount = 0;
  private hasUnmatched = false;

  constructor(
    private readonly text: string,
    private readonly options: DelimiterOptions & SpanOptions,
  ) {
    this.findNext = createForwardSearch(text);
  }

  read() {
    const { text } = this;
    for (let at = 0; at < text.length;) {
      const next = matchAt(SPECIAL, text, at)?.index ?? text.length;
      this.addText(text.slice(at, next));
      at = next < text.length ? this.readSpecial(next) : next;
    }
    if (this.options.isStreaming && !this.options.isCut) this.endOpenLink();
    const { spans, hasUnmatched } = matchDelimiters(this.pieces, this.options);
    return { spans, hasUnmatched: hasUnmatched || this.hasUnmatched };
  }

  private add(span: Span, depth = 1): void {
    this.pieces.push({ kind: "spans", spans: [span], depth });
  }

  private addText(text: string): void {
    if (text) this.add({ kind: "text", text }, 0);
  }

  /** Adds a part of the source as plain text. */
  private addSource(start: number, end: number): number {
    this.addText(this.text.slice(start, end));
    return end;
  }

  /** Reads the markup that begins at a position and returns the position after it. */
  private readSpecial(at: number): number {
    const { text } = this;
    switch (text[at]) {
      case "\\":
        return this.readBackslash(at);
      case "`":
        return this.readCode(at);
      case "*":
      case "_":
      case "~":
      case "=":
        return this.readDelimiters(at);
      case "!":
        return this.addBracket(at, at + 2);
      case "[":
        return this.openBracket(at);
      case "]":
        return this.closeBracket(at);
      case "<":
        return this.readTag(at);
      case "&": {
        const entity = matchAt(REFERENCE_HERE, text, at)?.[0];
        if (!entity) return this.addSource(at, at + 1);
        this.addText(decodeEntities(entity));
        return at + entity.length;
      }
      case "$":
        return this.readDollars(at);
      case "\n":
        return this.readLineBreak(at);
      case "@":
        return this.readMail(at);
      default:
        return this.readAddress(at);
    }
  }

  private readBackslash(at: number): number {
    const next = this.text[at + 1];
    if (next === "(" || next === "[") {
      const end = this.readFormula(at);
      if (end) return end;
    }
    if (next === "\n") {
      this.addText("\n");
      return at + 2;
    }
    if (next === undefined || !ESCAPED.test(next)) return this.addSource(at, at + 1);
    return this.addSource(at + 1, at + 2);
  }

  private readCode(at: number): number {
    const { text } = this;
    const start = endOfRun(text, at);
    const { end, isOpen } = findCodeEnd(text, at);
    if (end === undefined && !(isOpen && this.options.isStreaming)) {
      this.hasUnmatched ||= isOpen;
      return this.addSource(at, start);
    }
    const content = text.slice(start, end === undefined ? undefined : end - (start - at)).replaceAll("\n", " ");
    const isPadded = content.startsWith(" ") && content.endsWith(" ") && content.trim() !== "";
    if (content) this.add({ kind: "code", text: isPadded ? content.slice(1, -1) : content });
    return end ?? text.length;
  }

  private readDelimiters(at: number): number {
    const end = endOfRun(this.text, at);
    const character = this.text[at];
    // A single tilde is plain text, as in "20~25".
    if ((character === "~" || character === "=") && end - at !== 2) return this.addSource(at, end);
    this.pieces.push(readDelimiterRun(this.text, at, end));
    return end;
  }

  private readFormula(at: number): number | undefined {
    const formula = this.formulaCount < MOST_FORMULAS ? readFormula(this.text, at, this.findNext) : undefined;
    if (formula) {
      this.formulaCount++;
      this.add({ kind: "formula", text: formula.text, isDisplay: formula.isDisplay });
      return formula.end;
    }
    const { isStreaming, isCut } = this.options;
    const partial = isStreaming && !isCut ? readPartialFormula(this.text, at) : undefined;
    if (partial === undefined) {
      this.hasUnmatched = true;
      return undefined;
    }
    if (partial.trim()) this.add({ kind: "formula", text: partial.trim(), isDisplay: false, isUnfinished: true });
    return this.text.length;
  }

  /** Three or more dollar signs in a row are a price range, never a formula. */
  private readDollars(at: number): number {
    const end = endOfRun(this.text, at);
    return (end - at < 3 ? this.readFormula(at) : undefined) ?? this.addSource(at, end);
  }

  private readLineBreak(at: number): number {
    const { text } = this;
    let start = at;
    while (text[start - 1] === " ") start--;
    const end = at + 1 + matchAt(/[ \t]*/y, text, at + 1)![0].length;
    const isBreak = at - start >= 2 || !this.options.joinsLines;
    this.removeFromEnd(text.slice(start, at));
    const needsNoSpace = isWrittenWithoutSpaces(text[start - 1]) && isWrittenWithoutSpaces(text[end]);
    if (end < text.length) this.addText(isBreak ? "\n" : needsNoSpace ? "" : " ");
    return end;
  }

  /** Moves citations behind the punctuation mark that follows them. */
  private readCitations(at: number): number | undefined {
    const { text } = this;
    if (this.options.isStreaming && isPartialCitation(text, at)) return text.length;
    const found = readCitations(text, at);
    if (!found) return undefined;
    const { citations, stop, end } = found;
    let start = at;
    while (/[ \t]/.test(text[start - 1] ?? "")) start--;
    this.removeFromEnd(text.slice(start, at));
    this.addText(stop);
    for (const { number, label } of citations) {
      // The spaces make the link wide enough to tap and separate it from the next one.
      this.add({ kind: "link", url: `cite:${number}`, spans: [{ kind: "text", text: `\u00a0${label}\u2005` }] });
    }
    // In a long text that is read in pieces, another citation or punctuation mark may follow.
    this.hasUnmatched ||= end === text.length;
    return end;
  }

  private openBracket(at: number): number {
    const end = this.readCitations(at);
    if (end !== undefined) return end;
    const mark = matchAt(FOOTNOTE_MARK, this.text, at);
    if (mark) {
      this.add({ kind: "superscript", spans: [{ kind: "text", text: mark[1]! }] });
      return at + mark[0].length;
    }
    return this.addBracket(at, at + 1);
  }

  private addBracket(at: number, start: number): number {
    this.brackets.push({ index: this.pieces.length, start, isImage: this.text[at] === "!" });
    if (this.brackets.length > MOST_BRACKETS) this.brackets.shift();
    return this.addSource(at, start);
  }

  private closeBracket(at: number): number {
    const bracket = this.brackets.pop();
    const link = bracket && this.isActive(bracket) ? this.findTarget(bracket, at) : undefined;
    if (!bracket || !link) return this.addSource(at, at + 1);
    this.addLink(bracket, link.url);
    return link.end;
  }

  private isActive = ({ isImage, index }: Bracket) => isImage || index >= this.linkEnd;

  private findTarget({ start }: Bracket, at: number): { url: string; end: number } | undefined {
    const { text, options } = this;
    const { targets } = options;
    const target = readTarget(text, at + 1);
    if (target) return target;
    if (targets?.size) {
      const label = matchAt(/\[((?:[^[\]\\]|\\.){0,999})\]/y, text, at + 1);
      const name = label?.[1] ? label[1] : text.slice(start, Math.min(at, start + 1000));
      const url = targets.get(labelOf(name));
      if (url !== undefined) return { url, end: at + 1 + (label?.[0].length ?? 0) };
    }
    return this.options.isStreaming && text.length - at < 2000 && isPartialTarget(text, at + 1)
      ? { url: "", end: text.length }
      : undefined;
  }

  private addLink({ index, isImage }: Bracket, url: string): void {
    const held = this.pieces.splice(index).slice(1);
    const { spans, depth, hasUnmatched } = matchDelimiters(held, this.options);
    this.hasUnmatched ||= hasUnmatched;
    if (isImage) {
      if (url) this.add({ kind: "image", url, label: plainText(spans) });
      return;
    }
    // An address may be cut off, or name a heading of the answer itself or a file of a project that it is about.
    const isLost = url === "" && this.options.isCut;
    if (isLost || !canBeOpened(url)) this.pieces.push({ kind: "spans", spans, depth });
    else this.add({ kind: "link", url, spans: spans.flatMap(withoutLinks) }, depth + 1);
    this.linkEnd = this.pieces.length;
  }

  /** Shows a bracket that is open at the end of a streaming text as the link that it may become. */
  private endOpenLink(): void {
    const bracket = this.brackets.at(-1);
    if (bracket && this.isActive(bracket) && this.text.length - bracket.start < 300) this.addLink(bracket, "");
  }

  private readTag(at: number): number {
    const { text } = this;
    const citationEnd = this.readCitations(at);
    if (citationEnd !== undefined) return citationEnd;
    const address = matchAt(ADDRESS_IN_BRACKETS, text, at) ?? matchAt(MAIL_IN_BRACKETS, text, at);
    if (address) {
      const [written, shown = ""] = address;
      const url = /^[a-z]+:/.test(shown) ? shown : `mailto:${shown}`;
      this.addAddress(url, shown);
      return at + written.length;
    }
    if (text.startsWith("<!--", at)) {
      const end = this.findNext("-->", at + 4);
      return end < 0 ? this.addSource(at, at + 1) : end + 3;
    }
    const [source = "<", slash, name = ""] = matchAt(TAG, text, at) ?? [];
    const tag = name.toLowerCase();
    const picture = tag === "img" ? readAttributes(source) : undefined;
    const url = picture?.get("src");
    if (url) this.add({ kind: "image", url, label: picture?.get("alt") ?? "" });
    else if (tag === "br") this.addText("\n");
    else if (isKnownTag(tag)) this.pieces.push({ kind: "tag", name: tag, isClosing: slash === "/", source });
    else if (!this.options.isHtml || source === "<") this.addText(source);
    return at + source.length;
  }

  /** Adds a link that shows its own address, in which "&" may be written as "&amp;". */
  private addAddress(url: string, shown: string): void {
    this.add({ kind: "link", url: decodeEntities(url), spans: [{ kind: "text", text: decodeEntities(shown) }] });
  }

  private readMail(at: number): number {
    const mail = readMail(this.text, at);
    if (!mail || !this.removeFromEnd(mail.name)) return this.addSource(at, at + 1);
    const address = mail.name + mail.host;
    this.addAddress(`mailto:${address}`, address);
    return at + mail.host.length;
  }

  /** Removes a text from the end of the pieces. It may span several: the "_" in "user_name" is a piece of its own. */
  private removeFromEnd(text: string): boolean {
    let index = this.pieces.length;
    let found = "";
    while (found.length < text.length) {
      const piece = this.pieces[--index];
      const span = piece?.kind === "spans" ? piece.spans[0] : undefined;
      if (span?.kind === "text") found = span.text + found;
      else if (piece?.kind === "run") found = piece.character.repeat(piece.length) + found;
      else return false;
    }
    this.pieces.length = index;
    this.addText(found.slice(0, -text.length));
    return true;
  }

  private readAddress(at: number): number {
    const found = readBareAddress(this.text, at);
    if (!found) return this.addSource(at, at + 3);
    const { address, url } = found;
    this.addAddress(url, address);
    return at + address.length;
  }
}

/**
 * Reads the inline markup of a text. With `hasUnmatched`, some markup has no closing part yet, so the text can't be
 * split after it.
 */
export function readSpans(text: string, options: SpanOptions = {}): { spans: Span[]; hasUnmatched: boolean } {
  const { isStreaming = false, isHtml = false, isCut = false } = options;
  const shown = isStreaming && !isCut ? withoutPartialMarkup(text) : text;
  return new SpanReader(shown, { ...options, isStreaming, isHtml }).read();
}
