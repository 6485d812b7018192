import { t } from "@/i18n";
import { readAttributes } from "@/markdown/parser/tag-attributes";

import type { Craft, CraftType } from "./message-part";

const CLOSING_TAG = "</craftcontent>";
const CLOSING = /<\/craftcontent>/i;
const OPENING_FENCE = /^\s*```.*\n/;
/** Content that may still be an incomplete opening fence. */
const PARTIAL_OPENING_FENCE = /^\s*(?:`{0,2}|```.*)$/;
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
  /** Whether it is known by now if the content begins with a code fence, which is not part of the craft. */
  readonly isPastOpeningFence: boolean;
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
    isPastOpeningFence: false,
  };
}

/** The position of the backticks at the end of a text, including the line break before them. */
function closingFenceStart(text: string): number {
  let start = text.length;
  while (text[start - 1] === "`") start -= 1;
  return text[start - 1] === "\n" ? start - 1 : start;
}

function withoutClosingFence(content: string): string {
  const trimmed = content.trimEnd();
  return trimmed.endsWith("```") ? trimmed.slice(0, closingFenceStart(trimmed)) : content;
}

/** Removes an incomplete closing tag. */
function withoutPartialClosingTag(text: string): string {
  const start = text.lastIndexOf("<");
  const isPartialTag =
    start >= 0 && text.length - start < CLOSING_TAG.length && CLOSING_TAG.startsWith(text.slice(start).toLowerCase());
  return isPartialTag ? text.slice(0, start) : text;
}

const toCraft = ({ tag, content, isPastOpeningFence }: OpenCraft, end: string, status: Craft["status"]): Craft => ({
  ...tag,
  content: content + withoutClosingFence(isPastOpeningFence ? end : end.replace(OPENING_FENCE, "")),
  status,
});

/** A craft that is still being written, with its content so far. */
export const pendingCraft = (craft: OpenCraft, rest: string): Craft =>
  toCraft(craft, withoutPartialClosingTag(rest), "pending");

type CraftReading = { rest: string } & ({ closed: Craft; open?: undefined } | { open: OpenCraft; closed?: undefined });

/**
 * Reads the next text of a craft. `rest` is the text after the closing tag, or the end of the content that may still
 * become the closing fence or tag.
 */
export function readCraft(craft: OpenCraft, text: string): CraftReading {
  const closing = CLOSING.exec(text);
  if (closing) {
    const end = closing.index + closing[0].length;
    return { closed: toCraft(craft, text.slice(0, closing.index), "done"), rest: text.slice(end) };
  }
  if (!craft.isPastOpeningFence && PARTIAL_OPENING_FENCE.test(text)) return { open: craft, rest: text };
  const content = craft.isPastOpeningFence ? text : text.replace(OPENING_FENCE, "");
  const settled = closingFenceStart(withoutPartialClosingTag(content).trimEnd());
  return {
    open: { ...craft, content: craft.content + content.slice(0, settled), isPastOpeningFence: true },
    rest: content.slice(settled),
  };
}
