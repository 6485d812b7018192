import { openCraft, type OpenCraft } from "./craft-block";
import type { MessagePart } from "./message-part";
import { decodeReferences, readAttributes } from "./tag-attributes";
import { readVideoConsent } from "./video-consent";

/** What may begin a tag, an image or a code fence. One or two backticks matter only where more may follow. */
const MARK = /[<!]|`{3,}|`+$/g;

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
  /** More text must tell, and can't without one of the awaited characters. */
  | { kind: "undecided"; isHidden: boolean; awaits?: RegExp };

function matchAt(pattern: RegExp, text: string, at: number) {
  pattern.lastIndex = at;
  return pattern.exec(text);
}

/** Finds the next place of something from ever later positions, and reads no stretch of the text twice. */
function createSeeker(text: string) {
  const places = new Map<string, number>();
  return (wanted: string, from: number): number => {
    const known = places.get(wanted);
    if (known !== undefined && (known < 0 || known >= from)) return known;
    const place = text.indexOf(wanted, from);
    places.set(wanted, place);
    return place;
  };
}

/** Whether one place comes before another, either of which may be missing. */
const isBefore = (place: number, other: number) => place >= 0 && (other < 0 || place < other);

/** Reads the marks of a text from left to right. */
export function createMarkReader(text: string) {
  const seek = createSeeker(text);

  const isHalfTag = (at: number, tags: readonly string[]) => {
    const half = text.slice(at, at + "</video-tool-consent".length + 1).toLowerCase();
    return at + half.length === text.length && tags.some((tag) => tag.startsWith(half));
  };

  function readTag(at: number, isInCode: boolean): Found {
    if (isHalfTag(at, isInCode ? TAGS_IN_CODE : TAGS)) return { kind: "undecided", isHidden: true };
    const asWritten: Found = { kind: "text", end: at + 1 };
    const name = matchAt(TAG, text, at)?.[1]?.toLowerCase();
    if (isInCode && name !== "craftcontent" && name !== "video-tool-consent") return asWritten;
    if (!name) {
      const closing = matchAt(CLOSING_VIDEO_TAG, text, at);
      if (!closing) return asWritten;
      return closing[1] ? { kind: "removed", end: at + closing[0].length } : { kind: "undecided", isHidden: true };
    }

    const close = seek(">", at);
    // A tag that an answer only talks about is not closed in its paragraph.
    if ((name === "video" || name === "img") && isBefore(seek("\n\n", at), close)) return asWritten;
    if (close < 0) return { kind: "undecided", isHidden: true, awaits: /[>\n]/ };
    const end = close + 1;
    const tag = text.slice(at + 1 + name.length, close);
    if (name === "craftcontent") return { kind: "craft", end, craft: openCraft(tag), isFenced: false };
    const attributes = readAttributes(tag);
    if (name === "video-tool-consent") {
      const consent = readVideoConsent(attributes);
      return { kind: "part", end, part: consent && { type: "video-consent", consent } };
    }
    const url = attributes.get("src") ?? "";
    if (name === "video") return { kind: "part", end, part: url ? { type: "video", url } : undefined };
    if (!WEB_ADDRESS.test(url)) return asWritten;
    return { kind: "part", end, part: { type: "image", url, alt: attributes.get("alt") || undefined } };
  }

  function readImage(at: number): Found {
    const asWritten: Found = { kind: "text", end: at + 1 };
    const undecided: Found = { kind: "undecided", isHidden: true };
    if (at + 1 === text.length) return undecided;
    if (text[at + 1] !== "[") return asWritten;

    const bracket = seek("]", at);
    if (isBefore(seek("\n\n", at), bracket) || isBefore(seek("![", at + 2), bracket)) return asWritten;
    if (bracket < 0) return { ...undecided, awaits: /[\]!\n]/ };
    if (bracket + 1 === text.length) return { ...undecided, isHidden: false };
    if (text[bracket + 1] !== "(") return asWritten;

    const address = bracket + 2;
    const image = matchAt(IMAGE_ADDRESS, text, address);
    if (!image) return matchAt(HALF_IMAGE_ADDRESS, text, address) ? undecided : asWritten;
    const [written, url = ""] = image;
    if (!WEB_ADDRESS.test(url)) return asWritten;
    const alt = decodeReferences(text.slice(at + 2, bracket));
    return { kind: "part", end: address + written.length, part: { type: "image", url, alt: alt || undefined } };
  }

  /** A fence that opens directly before a craft belongs to the craft's tag. */
  function readFence({ at, written }: Mark, isInCode: boolean): Found {
    const fence = matchAt(FENCE, text, at);
    if (!fence) return { kind: "undecided", isHidden: false };
    const end = at + fence[0].length;
    const next = text.slice(end, end + CRAFT_TAG.length).toLowerCase();
    if (!isInCode && CRAFT_TAG.startsWith(next)) {
      const tag = readTag(end, true);
      if (tag.kind === "craft") return { ...tag, isFenced: true };
      if (tag.kind === "undecided") return { ...tag, isHidden: next === CRAFT_TAG };
    }
    return { kind: "text", end: at + written.length };
  }

  return {
    next(from: number): Mark | undefined {
      const mark = matchAt(MARK, text, from);
      return mark ? { at: mark.index, written: mark[0] } : undefined;
    },
    /** In a code block only crafts and consents count; everything else is an example. */
    read(mark: Mark, isInCode: boolean): Found {
      if (mark.written === "<") return readTag(mark.at, isInCode);
      if (mark.written !== "!") return readFence(mark, isInCode);
      return isInCode ? { kind: "text", end: mark.at + 1 } : readImage(mark.at);
    },
  };
}
