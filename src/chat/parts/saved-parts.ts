import type { ContentV2Item } from "@/api/records";

import { readGravityResult } from "./gravity-results";
import { ImageSizes } from "./generated-media";
import { splitInlineTags } from "./inline-tags";
import type { MessagePart } from "./message-part";
import { readStep } from "./progress-steps";

/** Some saved reasoning begins with the word "null", directly before its text. */
const NULL_PREFIX = /^null(?=[A-Z])/;

const answerParts = (text: string) => splitInlineTags(text, { canGrow: false });
const isThere = <T>(entry: T | null | undefined): entry is T => entry !== null && entry !== undefined;

/** The parts of a saved answer. Older answers have only their text. */
export function contentV2ToParts(content?: readonly ContentV2Item[] | null, text?: string | null): MessagePart[] {
  const sizes = new ImageSizes();
  const parts: MessagePart[] = [];
  for (const item of content ?? []) {
    if (item?.type === "TEXT") {
      const reasoning = item.reasoning?.content?.replace(NULL_PREFIX, "");
      if (reasoning) parts.push({ type: "reasoning", id: `reasoning-${parts.length}`, state: "done", text: reasoning });
      if (item.text) parts.push(...answerParts(item.text));
    }
    if (item?.type === "TOOL_RESULT") {
      for (const { function: tool, content: result, toolCallId } of item.toolResults.filter(isThere)) {
        if (tool.name === "craft_tool") parts.push(...answerParts(result));
        else if (tool.name === "image_generation_tool") sizes.read(result);
        else parts.push(...[readGravityResult(tool.name, result, toolCallId)].filter(isThere));
      }
    }
    if (item?.type === "PROGRESS") {
      const { icon, metadata, name, steps } = item;
      parts.push({ type: "progress", icon, metadata, name, steps: (steps ?? []).filter(isThere).map(readStep) });
    }
  }
  return sizes.apply(parts.length > 0 || !text ? parts : answerParts(text));
}
