import { findCodeEnd } from "@/markdown/parser/code-spans";
import { decodeEntities } from "@/markdown/parser/entities";
import { createForwardSearch } from "@/markdown/parser/forward-search";
import { matchAt } from "@/markdown/parser/match-at";
import { readAttributes } from "@/markdown/parser/tag-attributes";

import { openCraft, type OpenCraft } from "./craft-block";
import type { MessagePart } from "./message-part";
import { readVideoConsent } from "./video-consent";

/** Characters that may begin a tag, an image or code, and escaped ones, which begin nothing. */
const MARKUP_START = /[<!]|`+|\\(?:[!-/:-@[-`{-~]|$)/g;

const CRAFT_TAG = "<craftcontent";
const TAGS_IN_CODE = [CRAFT_TAG, "<video-tool-consent"];
const TAGS = [...TAGS_IN_CODE, "</video-tool-consent", "<img"];
const TAG = /<(craftcontent|video-tool-consent|video|img)(?!\w)/iy;
const CLOSING_VIDEO_TAG = /<\/video(?:-tool-consent)?\s*(>|$)/iy;

/** A text without any of these is one part. */
const PART_START = /<\/?(?:craftcontent|video|img)|!\[/i;

export const mayHoldParts = (text: string): boolean => PART_START.test(text);

const WEB_ADDRESS = /^https?:\/\//i;
/** An address ends where another image begins. Otherwise many incomplete images would each search the whole text. */
const IMAGE_ADDRESS = /\s*<?((?:(?!!\[)[^)\s>])+)>?(?:\s+"[^"]*")?\s*\)/y;
/** An incomplete address at the end of the text. */
const PARTIAL_IMAGE_ADDRESS = /\s*<?(?:$|(?:(?!!\[)[^)\s>])+(?:$|>?(?:$|\s+(?:$|"[^"]*(?:$|"\s*$)))))/y;

/** The rest of a link's text after an image in it, and the character after the "]". */
const LINK_END = /(?:[^[\]\n]|!\[[^\]\n]*\]\([^()\s]*\)){0,200}(?:\]([\s\S]?)|$)/y;

/** A fence with the rest of its line and the white space after it. */
const FENCE = /`{3,}[^\n`]{0,200}\n?\s*/y;

export type MarkupStart = {
  at: number;
  source: string;
};

/** What the markup is, and the position after it. */
export type MarkupResult =
  | { kind: "text"; end: number }
  | { kind: "removed"; end: number }
  | { kind: "part"; end: number; part?: MessagePart }
  | { kind: "craft"; end: number; craft: OpenCraft; isFenced: boolean }
  /**
   * The markup is incomplete at the end of the text. Up to `growing` it is shown as text while more may come, up to
   * `final` if no more does. It stays incomplete until one of the characters in `awaits` arrives.
   */
  | { kind: "incomplete"; growing: number; final: number; awaits?: RegExp };

/** What surrounds the markup. */
export type MarkupContext = {
  /** In a code block only crafts and proposed videos are read. All other markup is part of the code. */
  isInCode: boolean;
  /** The backticks open a code block. */
  opensCode: boolean;
  isInTableRow: () => boolean;
  /** Whether it may be within the text of a link. */
  isInBracket: () => boolean;
};

/** Whether one index comes before another. Either may be -1, for nothing found. */
const isBefore = (index: number, other: number) => index >= 0 && (other < 0 || index < other);

/** Reads the tags, images and code in a text from left to right. */
export function createMarkupReader(text: string, isStreaming: boolean) {
  const findNext = createForwardSearch(text);

  /** Hides the beginning of a tag or image until the rest has arrived. */
  const hideUntilComplete = (at: number, awaits?: RegExp): MarkupResult => ({
    kind: "incomplete",
    growing: at,
    final: at + 1,
    awaits,
  });

  const isPartialTag = (at: number, tags: readonly string[]) => {
    const rest = text.slice(at, at + "</video-tool-consent".length + 1).toLowerCase();
    return at + rest.length === text.length && tags.some((tag) => tag.startsWith(rest));
  };

  /** An image becomes a part of its own, except in tables and links, where it stays in the text. */
  function toImagePart(
    at: number,
    end: number,
    url: string,
    alt: string | undefined,
    context: MarkupContext,
  ): MarkupResult {
    if (context.isInTableRow()) return { kind: "text", end };
    const linkEnd = context.isInBracket() ? matchAt(LINK_END, text, end) : null;
    if (linkEnd?.[1] === "(") return { kind: "text", end };
    if (linkEnd && !linkEnd[1]) return hideUntilComplete(at);
    return { kind: "part", end, part: { type: "image", url, alt: alt || undefined } };
  }

  function readTag(at: number, context: MarkupContext): MarkupResult {
    const { isInCode } = context;
    if (isPartialTag(at, isInCode ? TAGS_IN_CODE : TAGS)) return hideUntilComplete(at);
    const asText: MarkupResult = { kind: "text", end: at + 1 };
    const name = matchAt(TAG, text, at)?.[1]?.toLowerCase();
    if (isInCode && name !== "craftcontent" && name !== "video-tool-consent") return asText;
    if (!name) {
      const closing = matchAt(CLOSING_VIDEO_TAG, text, at);
      if (!closing) return asText;
      return closing[1] ? { kind: "removed", end: at + closing[0].length } : hideUntilComplete(at);
    }

    const close = findNext(">", at);
    // Without a ">" in the same paragraph and before the next "<", the answer only mentions the tag.
    const isCut = isBefore(findNext("\n\n", at), close) || isBefore(findNext("<", at + 1), close);
    if ((name === "video" || name === "img") && isCut) return asText;
    if (close < 0) return hideUntilComplete(at, /[<>\n]/);
    const end = close + 1;
    const tag = text.slice(at + 1 + name.length, close);
    if (name === "craftcontent") return { kind: "craft", end, craft: openCraft(tag), isFenced: false };
    const attributes = readAttributes(tag);
    if (name === "video-tool-consent") {
      const consent = readVideoConsent(attributes, isStreaming);
      return { kind: "part", end, part: consent && { type: "video-consent", consent } };
    }
    const url = attributes.get("src") ?? "";
    if (name === "video") return { kind: "part", end, part: url ? { type: "video", url } : undefined };
    if (!WEB_ADDRESS.test(url)) return asText;
    return toImagePart(at, end, url, attributes.get("alt"), context);
  }

  function readImage(at: number, context: MarkupContext): MarkupResult {
    const asText: MarkupResult = { kind: "text", end: at + 1 };
    if (at + 1 === text.length) return hideUntilComplete(at);
    if (text[at + 1] !== "[") return asText;

    const bracket = findNext("]", at);
    if (isBefore(findNext("\n\n", at), bracket) || isBefore(findNext("![", at + 2), bracket)) return asText;
    if (bracket < 0) return hideUntilComplete(at, /[[\]\n]/);
    if (bracket + 1 === text.length) return { kind: "incomplete", growing: text.length, final: at + 1 };
    if (text[bracket + 1] !== "(") return asText;

    const address = bracket + 2;
    const image = matchAt(IMAGE_ADDRESS, text, address);
    if (!image) return matchAt(PARTIAL_IMAGE_ADDRESS, text, address) ? hideUntilComplete(at) : asText;
    const [matched, url = ""] = image;
    if (!WEB_ADDRESS.test(url)) return asText;
    const alt = decodeEntities(text.slice(at + 2, bracket), { isInTag: true });
    return toImagePart(at, address + matched.length, url, alt, context);
  }

  /** Reads a fence as part of the craft that begins directly after it. */
  function readFence({ at, source }: MarkupStart, context: MarkupContext): MarkupResult | undefined {
    const fence = matchAt(FENCE, text, at)?.[0] ?? "";
    const end = at + fence.length;
    if (text[end] === "`" && !fence.includes("\n")) return undefined;
    const next = text.slice(end, end + CRAFT_TAG.length).toLowerCase();
    const asText: MarkupResult = { kind: "text", end: at + source.length };
    if (!CRAFT_TAG.startsWith(next)) return asText;
    const tag = readTag(end, { ...context, isInCode: true });
    if (tag.kind === "craft") return { ...tag, isFenced: true };
    if (tag.kind !== "incomplete") return asText;
    return { ...tag, growing: next === CRAFT_TAG ? at : asText.end, final: asText.end };
  }

  function readTicks(mark: MarkupStart, context: MarkupContext): MarkupResult {
    const fence = context.opensCode ? readFence(mark, context) : undefined;
    if (fence) return fence;
    const { at, source } = mark;
    const { end, isOpen } = findCodeEnd(text, at);
    if (end !== undefined && end < text.length) return { kind: "text", end };
    const isCode = end !== undefined;
    if (isCode || isOpen) {
      return { kind: "incomplete", growing: text.length, final: isCode ? end : at + source.length };
    }
    return { kind: "text", end: at + source.length };
  }

  return {
    next(from: number): MarkupStart | undefined {
      const mark = matchAt(MARKUP_START, text, from);
      return mark ? { at: mark.index, source: mark[0] } : undefined;
    },
    read(mark: MarkupStart, context: MarkupContext): MarkupResult {
      const { at, source } = mark;
      if (source === "<") return readTag(at, context);
      if (!context.isInCode) {
        if (source === "!") return readImage(at, context);
        if (source[0] === "`") return readTicks(mark, context);
        if (source === "\\") return { kind: "incomplete", growing: text.length, final: text.length };
      }
      return { kind: "text", end: at + source.length };
    },
  };
}
