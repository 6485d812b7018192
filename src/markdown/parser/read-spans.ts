import { plainText, type Span } from "../document";
import { isWrittenWithoutBlanks } from "./characters";
import { isPartialCitation, readCitations } from "./citation-marks";
import { findCodeEnd } from "./code-spans";
import { decodeEntities, REFERENCE_HERE } from "./entities";
import { readFormula, readPartialFormula } from "./formulas";
import { isPartialTarget, labelOf, readBareAddress, readMail, readTarget, type LinkTargets } from "./links";
import { isKnownTag, matchDelimiters, readDelimiterRun, type DelimiterOptions, type Piece } from "./delimiters";
import { createForwardSearch } from "./forward-search";
import { readAttributes } from "./tag-attributes";

/** Where anything but plain text may begin. */
const SPECIAL = /[\\`*_~[\]<&$\n@]|==+|!\[|https?:\/\/|www\./g;
const ESCAPED = /[!-/:-@[-`{-~]/;
const TAG = /<(\/?)([a-zA-Z][a-zA-Z0-9-]*)(?:[\s/][^<>]*)?>/y;
const ADDRESS_IN_BRACKETS = /<((?:https?|mailto|ftp|tel):[^\s<>]*)>/y;
const MAIL_IN_BRACKETS = /<([\w.!#$%&'*+/=?^`{|}~-]+@[a-zA-Z0-9][a-zA-Z0-9.-]*)>/y;
const FOOTNOTE_MARK = /\[\^([^\]\s]{1,20})\]/y;

/** What the end of an arriving text may hold of something that has only begun. */
const HALF_SIGNS = [
  /<\/?(?:[a-zA-Z][^<>\n]{0,80})?$/,
  /&#?[a-zA-Z0-9]{0,8}$/,
  /\\$/,
  /(?:\*{1,3}|_{1,3}|~{1,2}|={1,2}|!?\[|\[\^[^\]\s]{0,20}|(?<=^|[\s(])\$ ?[a-zA-Z]{0,2}|\${2,})$/,
];

/** Only the end of a text is looked at, whatever its length. */
function withoutHalfSigns(text: string): string {
  const start = Math.max(0, text.length - 100);
  return text.slice(0, start) + HALF_SIGNS.reduce((end, signs) => end.replace(signs, ""), text.slice(start));
}

export type ReadingOptions = Partial<DelimiterOptions> & {
  targets?: LinkTargets;
  /** Line breaks within a paragraph only wrap the source, as in files, and are drawn as blanks. */
  joinsLines?: boolean;
};

type Bracket = { index: number; start: number; isImage: boolean };

const match = (pattern: RegExp, text: string, from: number) => {
  pattern.lastIndex = from;
  return pattern.exec(text);
};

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
  /** The pieces up to the latest link: a link holds no other links. */
  private linkEnd = 0;
  private isLoose = false;

  constructor(
    private readonly text: string,
    private readonly options: DelimiterOptions & ReadingOptions,
  ) {
    this.findNext = createForwardSearch(text);
  }

  read() {
    const { text } = this;
    for (let at = 0; at < text.length;) {
      const next = match(SPECIAL, text, at)?.index ?? text.length;
      this.addText(text.slice(at, next));
      at = next < text.length ? this.readSpecial(next) : next;
    }
    if (this.options.isStreaming) this.endOpenLink();
    const { spans, isLoose } = matchDelimiters(this.pieces, this.options);
    return { spans, isLoose: isLoose || this.isLoose };
  }

  private add(span: Span, depth = 1): void {
    this.pieces.push({ kind: "spans", spans: [span], depth });
  }

  private addText(text: string): void {
    if (text) this.add({ kind: "text", text }, 0);
  }

  /** Adds a sign as it is written. */
  private write(start: number, end: number): number {
    this.addText(this.text.slice(start, end));
    return end;
  }

  /** Reads what begins at a place, and says where it ends. */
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
        return this.readSigns(at);
      case "!":
        this.brackets.push({ index: this.pieces.length, start: at + 2, isImage: true });
        return this.write(at, at + 2);
      case "[":
        return this.openBracket(at);
      case "]":
        return this.closeBracket(at);
      case "<":
        return this.readTag(at);
      case "&": {
        const entity = match(REFERENCE_HERE, text, at)?.[0];
        if (!entity) return this.write(at, at + 1);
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
    if (next === undefined || !ESCAPED.test(next)) return this.write(at, at + 1);
    return this.write(at + 1, at + 2);
  }

  private readCode(at: number): number {
    const { text } = this;
    const start = endOfRun(text, at);
    const { end, isOpen } = findCodeEnd(text, at);
    if (end === undefined && !(isOpen && this.options.isStreaming)) {
      this.isLoose ||= isOpen;
      return this.write(at, start);
    }
    const content = text.slice(start, end === undefined ? undefined : end - (start - at)).replaceAll("\n", " ");
    const isPadded = content.startsWith(" ") && content.endsWith(" ") && content.trim() !== "";
    if (content) this.add({ kind: "code", text: isPadded ? content.slice(1, -1) : content });
    return end ?? text.length;
  }

  private readSigns(at: number): number {
    const end = endOfRun(this.text, at);
    const sign = this.text[at];
    // One tilde stands in ranges such as "20~25" and strikes nothing out.
    if ((sign === "~" || sign === "=") && end - at !== 2) return this.write(at, end);
    this.pieces.push(readDelimiterRun(this.text, at, end));
    return end;
  }

  private readFormula(at: number): number | undefined {
    const formula = readFormula(this.text, at, this.findNext);
    if (formula) {
      this.add({ kind: "math", text: formula.text, isDisplay: formula.isDisplay });
      return formula.end;
    }
    const half = this.options.isStreaming ? readPartialFormula(this.text, at) : undefined;
    if (half === undefined) {
      this.isLoose = true;
      return undefined;
    }
    if (half.trim()) this.add({ kind: "math", text: half.trim(), isDisplay: false, isUnfinished: true });
    return this.text.length;
  }

  /** Three or more dollar signs in a row are a price range, never a formula. */
  private readDollars(at: number): number {
    const end = endOfRun(this.text, at);
    return (end - at < 3 ? this.readFormula(at) : undefined) ?? this.write(at, end);
  }

  private readLineBreak(at: number): number {
    const { text } = this;
    let start = at;
    while (text[start - 1] === " ") start--;
    const end = at + 1 + match(/[ \t]*/y, text, at + 1)![0].length;
    const isBreak = at - start >= 2 || !this.options.joinsLines;
    this.takeBack(text.slice(start, at));
    const isWithinWords = isWrittenWithoutBlanks(text[start - 1]) && isWrittenWithoutBlanks(text[end]);
    if (end < text.length) this.addText(isBreak ? "\n" : isWithinWords ? "" : " ");
    return end;
  }

  /** Citations stand behind the punctuation mark that follows them. */
  private readCitations(at: number): number | undefined {
    const { text } = this;
    if (this.options.isStreaming && isPartialCitation(text, at)) return text.length;
    const found = readCitations(text, at);
    if (!found) return undefined;
    const { citations, stop, end } = found;
    let start = at;
    while (/[ \t]/.test(text[start - 1] ?? "")) start--;
    this.takeBack(text.slice(start, at));
    this.addText(stop);
    for (const { number, label } of citations) {
      // The blanks make the link wide enough for a finger, and keep it apart from another behind it.
      this.add({ kind: "link", url: `cite:${number}`, spans: [{ kind: "text", text: `\u00a0${label}\u2005` }] });
    }
    // The rest of the last one may stand in the next piece of a long text.
    this.isLoose ||= end === text.length;
    return end;
  }

  private openBracket(at: number): number {
    const end = this.readCitations(at);
    if (end !== undefined) return end;
    const mark = match(FOOTNOTE_MARK, this.text, at);
    if (mark) {
      this.add({ kind: "superscript", spans: [{ kind: "text", text: mark[1]! }] });
      return at + mark[0].length;
    }
    this.brackets.push({ index: this.pieces.length, start: at + 1, isImage: false });
    return this.write(at, at + 1);
  }

  private closeBracket(at: number): number {
    const bracket = this.brackets.pop();
    const link = bracket && this.isActive(bracket) ? this.findTarget(bracket, at) : undefined;
    if (!bracket || !link) return this.write(at, at + 1);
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
      const label = match(/\[((?:[^[\]\\]|\\.){0,999})\]/y, text, at + 1);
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
    const { spans, depth, isLoose } = matchDelimiters(held, this.options);
    this.isLoose ||= isLoose;
    if (isImage) {
      if (url) this.add({ kind: "image", url, label: plainText(spans) });
      return;
    }
    // A place within the answer is no page that could be opened.
    if (url.startsWith("#")) this.pieces.push({ kind: "spans", spans, depth });
    else this.add({ kind: "link", url, spans: spans.flatMap(withoutLinks) }, depth + 1);
    this.linkEnd = this.pieces.length;
  }

  /** A bracket that is open at the end may become a link. */
  private endOpenLink(): void {
    const bracket = this.brackets.at(-1);
    if (bracket && this.isActive(bracket) && this.text.length - bracket.start < 300) this.addLink(bracket, "");
  }

  private readTag(at: number): number {
    const { text } = this;
    const citationEnd = this.readCitations(at);
    if (citationEnd !== undefined) return citationEnd;
    const address = match(ADDRESS_IN_BRACKETS, text, at) ?? match(MAIL_IN_BRACKETS, text, at);
    if (address) {
      const [written, shown = ""] = address;
      const url = /^[a-z]+:/.test(shown) ? shown : `mailto:${shown}`;
      this.add({ kind: "link", url, spans: [{ kind: "text", text: shown }] });
      return at + written.length;
    }
    if (text.startsWith("<!--", at)) {
      const end = this.findNext("-->", at + 4);
      return end < 0 ? this.write(at, at + 1) : end + 3;
    }
    const [source = "<", slash, name = ""] = match(TAG, text, at) ?? [];
    const tag = name.toLowerCase();
    const picture = tag === "img" ? readAttributes(source) : undefined;
    const url = picture?.get("src");
    if (url) this.add({ kind: "image", url, label: picture?.get("alt") ?? "" });
    else if (tag === "br") this.addText("\n");
    else if (isKnownTag(tag)) this.pieces.push({ kind: "tag", name: tag, isClosing: slash === "/", source });
    else if (!this.options.isHtml || source === "<") this.addText(source);
    return at + source.length;
  }

  private readMail(at: number): number {
    const mail = readMail(this.text, at);
    if (!mail || !this.takeBack(mail.name)) return this.write(at, at + 1);
    const address = mail.name + mail.host;
    this.add({ kind: "link", url: `mailto:${address}`, spans: [{ kind: "text", text: address }] });
    return at + mail.host.length;
  }

  /** Takes a text out of the pieces that end with it. The signs in "user_name" are a piece of their own. */
  private takeBack(text: string): boolean {
    let index = this.pieces.length;
    let found = "";
    while (found.length < text.length) {
      const piece = this.pieces[--index];
      const span = piece?.kind === "spans" ? piece.spans[0] : undefined;
      if (span?.kind === "text") found = span.text + found;
      else if (piece?.kind === "run") found = piece.sign.repeat(piece.length) + found;
      else return false;
    }
    this.pieces.length = index;
    this.addText(found.slice(0, -text.length));
    return true;
  }

  private readAddress(at: number): number {
    const found = readBareAddress(this.text, at);
    if (!found) return this.write(at, at + 3);
    const { address, url } = found;
    this.add({ kind: "link", url, spans: [{ kind: "text", text: address }] });
    return at + address.length;
  }
}

/** Reads a text with its signs. It is loose when some of them, left as they are written, might pair with later ones. */
export function readSpans(text: string, options: ReadingOptions = {}): { spans: Span[]; isLoose: boolean } {
  const { isStreaming = false, isHtml = false } = options;
  return new SpanReader(isStreaming ? withoutHalfSigns(text) : text, { ...options, isStreaming, isHtml }).read();
}
