import { findCodeEnd } from "@/markdown/parser/code-spans";
import { decodeEntities } from "@/markdown/parser/entities";
import { createForwardSearch } from "@/markdown/parser/forward-search";
import { readAttributes } from "@/markdown/parser/tag-attributes";

import { openCraft, type OpenCraft } from "./craft-block";
import type { MessagePart } from "./message-part";
import { readVideoConsent } from "./video-consent";

/** What may begin a tag, an image or code. A backslash keeps the sign behind it from being one. */
const MARK = /[<!]|`+|\\(?:[!-/:-@[-`{-~]|$)/g;

const CRAFT_TAG = "<craftcontent";
const TAGS_IN_CODE = [CRAFT_TAG, "<video-tool-consent"];
const TAGS = [...TAGS_IN_CODE, "</video-tool-consent", "<img"];
const TAG = /<(craftcontent|video-tool-consent|video|img)(?!\w)/iy;
const CLOSING_VIDEO_TAG = /<\/video(?:-tool-consent)?\s*(>|$)/iy;

const WEB_ADDRESS = /^https?:\/\//i;
/** An address stops where another image begins, so that no stretch is tried for more than one. */
const IMAGE_ADDRESS = /\s*<?((?:(?!!\[)[^)\s>])+)>?(?:\s+"[^"]*")?\s*\)/y;
/** The beginning of such an address, up to the end of the text. */
const HALF_IMAGE_ADDRESS = /\s*<?(?:$|(?:(?!!\[)[^)\s>])+(?:$|>?(?:$|\s+(?:$|"[^"]*(?:$|"\s*$)))))/y;

/** What follows a picture up to the end of a link that holds it, and the sign behind. */
const LINK_END = /(?:[^[\]\n]|!\[[^\]\n]*\]\([^()\s]*\)){0,200}(?:\]([\s\S]?)|$)/y;

/** A fence with the rest of its line and the blanks up to what follows. */
const FENCE = /`{3,}[^\n`]{0,200}\n?\s*/y;

export type Mark = {
  at: number;
  written: string;
};

/** What a mark turns out to be, with the position after it. */
export type Found =
  | { kind: "text"; end: number }
  | { kind: "removed"; end: number }
  | { kind: "part"; end: number; part?: MessagePart }
  | { kind: "craft"; end: number; craft: OpenCraft; isFenced: boolean }
  /**
   * More text must tell, and can't without one of the awaited characters. Up to a place it is text as it is written:
   * while more may come, or when nothing does.
   */
  | { kind: "undecided"; growing: number; final: number; awaits?: RegExp };

/** Where a mark stands. */
export type Place = {
  /** In a code block only crafts and consents count; everything else is an example. */
  isInCode: boolean;
  /** The signs at the mark open a code block. */
  opensCode: boolean;
  /** The pictures of a table are drawn with it. */
  isInRow: () => boolean;
  /** A bracket stands open before it, which may begin a link. */
  isInBracket: () => boolean;
};

function matchAt(pattern: RegExp, text: string, at: number) {
  pattern.lastIndex = at;
  return pattern.exec(text);
}

/** Whether one place comes before another, either of which may be missing. */
const isBefore = (place: number, other: number) => place >= 0 && (other < 0 || place < other);

/** Reads the marks of a text from left to right. */
export function createMarkReader(text: string, isStreaming: boolean) {
  const findNext = createForwardSearch(text);

  /** Nothing is shown of what may still turn out to be a tag or a picture. */
  const hidden = (at: number, awaits?: RegExp): Found => ({ kind: "undecided", growing: at, final: at + 1, awaits });

  const isHalfTag = (at: number, tags: readonly string[]) => {
    const half = text.slice(at, at + "</video-tool-consent".length + 1).toLowerCase();
    return at + half.length === text.length && tags.some((tag) => tag.startsWith(half));
  };

  /** The pictures of tables and links are drawn with the text around them. */
  function toPicture(at: number, end: number, url: string, alt: string | undefined, place: Place): Found {
    if (place.isInRow()) return { kind: "text", end };
    const linkEnd = place.isInBracket() ? matchAt(LINK_END, text, end) : null;
    if (linkEnd?.[1] === "(") return { kind: "text", end };
    if (linkEnd && !linkEnd[1]) return hidden(at);
    return { kind: "part", end, part: { type: "image", url, alt: alt || undefined } };
  }

  function readTag(at: number, place: Place): Found {
    const { isInCode } = place;
    if (isHalfTag(at, isInCode ? TAGS_IN_CODE : TAGS)) return hidden(at);
    const asWritten: Found = { kind: "text", end: at + 1 };
    const name = matchAt(TAG, text, at)?.[1]?.toLowerCase();
    if (isInCode && name !== "craftcontent" && name !== "video-tool-consent") return asWritten;
    if (!name) {
      const closing = matchAt(CLOSING_VIDEO_TAG, text, at);
      if (!closing) return asWritten;
      return closing[1] ? { kind: "removed", end: at + closing[0].length } : hidden(at);
    }

    const close = findNext(">", at);
    // A tag that an answer only talks about is not closed in its paragraph.
    if ((name === "video" || name === "img") && isBefore(findNext("\n\n", at), close)) return asWritten;
    if (close < 0) return hidden(at, /[>\n]/);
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
    if (!WEB_ADDRESS.test(url)) return asWritten;
    return toPicture(at, end, url, attributes.get("alt"), place);
  }

  function readImage(at: number, place: Place): Found {
    const asWritten: Found = { kind: "text", end: at + 1 };
    if (at + 1 === text.length) return hidden(at);
    if (text[at + 1] !== "[") return asWritten;

    const bracket = findNext("]", at);
    if (isBefore(findNext("\n\n", at), bracket) || isBefore(findNext("![", at + 2), bracket)) return asWritten;
    if (bracket < 0) return hidden(at, /[[\]\n]/);
    if (bracket + 1 === text.length) return { kind: "undecided", growing: text.length, final: at + 1 };
    if (text[bracket + 1] !== "(") return asWritten;

    const address = bracket + 2;
    const image = matchAt(IMAGE_ADDRESS, text, address);
    if (!image) return matchAt(HALF_IMAGE_ADDRESS, text, address) ? hidden(at) : asWritten;
    const [written, url = ""] = image;
    if (!WEB_ADDRESS.test(url)) return asWritten;
    const alt = decodeEntities(text.slice(at + 2, bracket), { isInTag: true });
    return toPicture(at, address + written.length, url, alt, place);
  }

  /** A fence that opens directly before a craft belongs to the craft's tag. */
  function readFence({ at, written }: Mark, place: Place): Found | undefined {
    const fence = matchAt(FENCE, text, at)?.[0] ?? "";
    const end = at + fence.length;
    if (text[end] === "`" && !fence.includes("\n")) return undefined;
    const next = text.slice(end, end + CRAFT_TAG.length).toLowerCase();
    const asWritten: Found = { kind: "text", end: at + written.length };
    if (!CRAFT_TAG.startsWith(next)) return asWritten;
    const tag = readTag(end, { ...place, isInCode: true });
    if (tag.kind === "craft") return { ...tag, isFenced: true };
    if (tag.kind !== "undecided") return asWritten;
    return { ...tag, growing: next === CRAFT_TAG ? at : asWritten.end, final: asWritten.end };
  }

  function readTicks(mark: Mark, place: Place): Found {
    const fence = place.opensCode ? readFence(mark, place) : undefined;
    if (fence) return fence;
    const { at, written } = mark;
    const { end, isOpen } = findCodeEnd(text, at);
    if (end !== undefined && end < text.length) return { kind: "text", end };
    const isCode = end !== undefined;
    if (isCode || isOpen) {
      return { kind: "undecided", growing: text.length, final: isCode ? end : at + written.length };
    }
    return { kind: "text", end: at + written.length };
  }

  return {
    next(from: number): Mark | undefined {
      const mark = matchAt(MARK, text, from);
      return mark ? { at: mark.index, written: mark[0] } : undefined;
    },
    read(mark: Mark, place: Place): Found {
      const { at, written } = mark;
      if (written === "<") return readTag(at, place);
      if (!place.isInCode) {
        if (written === "!") return readImage(at, place);
        if (written[0] === "`") return readTicks(mark, place);
        if (written === "\\") return { kind: "undecided", growing: text.length, final: text.length };
      }
      return { kind: "text", end: at + written.length };
    },
  };
}
