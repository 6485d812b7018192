/*
 * Turns marked's inline tokens into spans. Each call of readSpans fills a SpanCollector of its
 * own, through readExtra for the added token types and readToken for marked's own, and tokens that
 * hold others call readSpans again. HTML tags arrive as separate opening and closing tokens, so
 * the collector keeps a stack of open tags and nests the spans between them. finish must come
 * last, because it closes what is still open.
 */
import type { MarkedToken, Token } from "marked";

import type { Span, SpanStyle } from "../document";
import { decodeEntities } from "./entities";
import { formulaText } from "./formula";
import { isExtraToken, type ExtraToken } from "./syntax";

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
  mark: "highlight",
  sup: "superscript",
  sub: "subscript",
};

/** Tags that only arrange what they hold. */
const SILENT_TAGS = new Set(["a", "big", "center", "details", "div", "font", "p", "small", "span", "summary"]);

const TAG = /^<(\/?)([a-zA-Z][a-zA-Z0-9]*)\b[^>]*>$/;

type OpenTag = { name: string; spans: Span[] };

/** Collects spans, and closes what HTML tags open. */
class SpanCollector {
  /**
   * The bottom entry collects what stands outside styled tags, and finish returns its spans.
   */
  private readonly open: OpenTag[] = [{ name: "", spans: [] }];

  add(...spans: Span[]) {
    this.innermost.spans.push(...spans);
  }

  /**
   * Neighbouring texts become one span. The last span is replaced by a new object rather than
   * changed, and an empty text adds no span.
   */
  addText(text: string) {
    const last = this.innermost.spans.at(-1);
    if (last?.kind === "text")
      this.innermost.spans[this.innermost.spans.length - 1] = { ...last, text: last.text + text };
    else if (text) this.add({ kind: "text", text });
  }

  /**
   * A tag with a style opens or closes a span, silent tags and comments vanish, and an unknown tag
   * shows as its source.
   */
  addTag(source: string) {
    const [, slash, tag = ""] = TAG.exec(source) ?? [];
    const name = tag.toLowerCase();
    // This line break is added after readText has done its work, so it stays a real one.
    if (name === "br") this.addText("\n");
    else if (TAG_STYLES[name]) this.toggle(name, slash === "/");
    else if (!SILENT_TAGS.has(name) && !source.startsWith("<!--")) this.addText(source);
  }

  finish(): Span[] {
    while (this.open.length > 1) this.close();
    return this.innermost.spans;
  }

  private get innermost(): OpenTag {
    return this.open.at(-1)!;
  }

  /**
   * A closing tag without an open partner is ignored. If an "i" is still open inside a "b",
   * closing the "b" closes the "i" first, and a later end of the "i" does nothing.
   */
  private toggle(name: string, isClosing: boolean) {
    if (!isClosing) this.open.push({ name, spans: [] });
    else if (this.open.some((tag) => tag.name === name)) {
      while (this.innermost.name !== name) this.close();
      this.close();
    }
  }

  private close() {
    // The entry is popped first, so that add puts the finished span into the tag around it. A tag
    // that held nothing leaves no span.
    const { name, spans } = this.open.pop()!;
    const kind = TAG_STYLES[name];
    if (kind && spans.length > 0) this.add({ kind, spans });
  }
}

/** A line break within a paragraph is only a blank. */
const readText = (text: string) => decodeEntities(text).replace(/[ \t]*\n[ \t]*/g, " ");

function readExtra(token: ExtraToken, into: SpanCollector): void {
  switch (token.type) {
    case "math":
    case "mathBlock":
      return into.add({ kind: "math", text: formulaText(token.text) });
    case "highlight":
      return into.add({ kind: "highlight", spans: readSpans(token.tokens) });
    case "footnoteMark":
      return into.add({ kind: "superscript", spans: [{ kind: "text", text: token.text }] });
    case "footnote":
      return into.add(...readSpans(token.tokens));
  }
}

/**
 * Nested tokens get their own collector, so a tag opened within bold text ends with it at the
 * latest.
 */
function readToken(token: MarkedToken, into: SpanCollector): void {
  switch (token.type) {
    case "strong":
      return into.add({ kind: "strong", spans: readSpans(token.tokens) });
    case "em":
      return into.add({ kind: "emphasis", spans: readSpans(token.tokens) });
    case "del":
      return into.add({ kind: "strike", spans: readSpans(token.tokens) });
    case "codespan":
      return into.add({ kind: "code", text: token.text });
    case "br":
      return into.addText("\n");
    case "html":
      return into.addTag(token.text);
    case "escape":
      // Not decoded, and texts are joined only after decoding: "\&amp;" therefore shows as
      // "&amp;".
      return into.addText(token.text);
    case "image":
      return into.add({ kind: "image", url: decodeEntities(token.href), label: token.text });
    case "link":
      return into.add({ kind: "link", url: decodeEntities(token.href), spans: readSpans(token.tokens) });
    case "text":
      return token.tokens ? into.add(...readSpans(token.tokens)) : into.addText(readText(token.text));
    default:
      return into.addText(token.raw);
  }
}

export function readSpans(tokens: readonly Token[]): Span[] {
  const collector = new SpanCollector();
  for (const token of tokens) {
    if (isExtraToken(token)) readExtra(token, collector);
    else readToken(token as MarkedToken, collector);
  }
  return collector.finish();
}
