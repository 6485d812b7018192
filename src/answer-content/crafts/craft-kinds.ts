import type { Craft, CraftType } from "@/chat/parts/message-part";
import type { TextKey } from "@/i18n";

type CraftKind = {
  label: TextKey;
  /** The language of its code, unless the craft names one. */
  language: string;
  hasPreview: boolean;
};

export const CRAFT_KINDS: Readonly<Record<CraftType, CraftKind>> = {
  "application/craft.code": { label: "chat.craft.code", language: "", hasPreview: false },
  "application/craft.mermaid": { label: "chat.craft.diagram", language: "mermaid", hasPreview: true },
  "application/craft.react": { label: "chat.craft.interactiveApp", language: "jsx", hasPreview: true },
  "text/html": { label: "chat.craft.webPage", language: "html", hasPreview: true },
};

/** An unfinished craft can't run, so only its code is shown. */
export const canPreview = ({ status, type }: Craft): boolean => status === "done" && CRAFT_KINDS[type].hasPreview;

const FENCE = /`{3,}/g;

/** The craft's code as a markdown code block. Its fence is longer than any fence in the code, which would end it. */
export function codeMarkdown({ content, language, status, type }: Craft): string {
  const longest = content.match(FENCE)?.reduce((length, { length: next }) => Math.max(length, next), 0) ?? 0;
  const fence = "`".repeat(Math.max(3, longest + 1));
  const opening = `${fence}${(language ?? CRAFT_KINDS[type].language).replace(/[`\s]+/g, "")}\n${content}`;
  // No closing fence yet: markdown that only grows at its end is parsed faster.
  return status === "pending" ? opening : `${opening}\n${fence}`;
}
