import { t } from "@/i18n";
import { readAttributes } from "@/markdown/parser/tag-attributes";

import type { Craft, CraftType } from "./message-part";

const CLOSING_TAG = "</craftcontent>";
const CLOSING = /<\/craftcontent>/i;
const OPENING_FENCE = /^\s*```.*\n/;
/** A content that so far is only the beginning of an opening fence. */
const HALF_OPENING_FENCE = /^\s*(?:`{0,2}|```.*)$/;
const CRAFT_TYPES: readonly CraftType[] = [
  "application/craft.code",
  "application/craft.mermaid",
  "application/craft.react",
  "text/html",
];

/** A craft whose closing tag has not been read yet. */
export type OpenCraft = {
  readonly tag: Omit<Craft, "content" | "status">;
  /** Content that no further text can change. */
  readonly content: string;
  /** Whether the content is past the fence that may stand at its beginning. */
  readonly isBegun: boolean;
};

export function openCraft(tag: string): OpenCraft {
  const attributes = readAttributes(tag);
  const type = attributes.get("type") ?? "";
  return {
    tag: {
      identifier: attributes.get("identifier") ?? "zephal-craft",
      language: attributes.get("language"),
      title: attributes.get("title") || t("composer.craftTitleFallback"),
      type:
        CRAFT_TYPES.find((known) => known === type) ?? (type.endsWith("html") ? "text/html" : "application/craft.code"),
    },
    content: "",
    isBegun: false,
  };
}

/** Where the backticks at the end of a text begin, the line break before them included. */
function closingFenceStart(text: string): number {
  let start = text.length;
  while (text[start - 1] === "`") start -= 1;
  return text[start - 1] === "\n" ? start - 1 : start;
}

function withoutClosingFence(content: string): string {
  const trimmed = content.trimEnd();
  return trimmed.endsWith("```") ? trimmed.slice(0, closingFenceStart(trimmed)) : content;
}

/** Leaves out a closing tag that is still arriving. */
function withoutHalfClosingTag(text: string): string {
  const start = text.lastIndexOf("<");
  const isHalfTag =
    start >= 0 && text.length - start < CLOSING_TAG.length && CLOSING_TAG.startsWith(text.slice(start).toLowerCase());
  return isHalfTag ? text.slice(0, start) : text;
}

const toCraft = ({ tag, content, isBegun }: OpenCraft, end: string, status: Craft["status"]): Craft => ({
  ...tag,
  content: content + withoutClosingFence(isBegun ? end : end.replace(OPENING_FENCE, "")),
  status,
});

/** The craft as far as it has arrived, with the end of its content. */
export const pendingCraft = (craft: OpenCraft, rest: string): Craft =>
  toCraft(craft, withoutHalfClosingTag(rest), "pending");

type CraftReading = { rest: string } & ({ closed: Craft; open?: undefined } | { open: OpenCraft; closed?: undefined });

/**
 * Reads on in a craft. What is left is the text after a closed block, or the end of an open one's content, which
 * may still turn out to belong to its closing fence or tag.
 */
export function readCraft(craft: OpenCraft, text: string): CraftReading {
  const closing = CLOSING.exec(text);
  if (closing) {
    const end = closing.index + closing[0].length;
    return { closed: toCraft(craft, text.slice(0, closing.index), "done"), rest: text.slice(end) };
  }
  if (!craft.isBegun && HALF_OPENING_FENCE.test(text)) return { open: craft, rest: text };
  const content = craft.isBegun ? text : text.replace(OPENING_FENCE, "");
  const settled = closingFenceStart(withoutHalfClosingTag(content).trimEnd());
  return {
    open: { ...craft, content: craft.content + content.slice(0, settled), isBegun: true },
    rest: content.slice(settled),
  };
}
