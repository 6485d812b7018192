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

function itemParts(item: ContentV2Item, place: number, sizes: ImageSizes): MessagePart[] {
  if (item.type === "TEXT") {
    const reasoning = item.reasoning?.content?.replace(NULL_PREFIX, "");
    return [
      ...(reasoning
        ? [{ type: "reasoning" as const, id: `reasoning-${place}`, state: "done" as const, text: reasoning }]
        : []),
      ...(item.text ? answerParts(item.text) : []),
    ];
  }
  if (item.type === "TOOL_RESULT") {
    return item.toolResults.filter(isThere).flatMap(({ function: tool, content: result, toolCallId }) => {
      if (tool.name === "craft_tool") return answerParts(result);
      if (tool.name === "image_generation_tool") sizes.read(result);
      return readGravityResult(tool.name, result, toolCallId) ?? [];
    });
  }
  if (item.type === "PROGRESS") {
    const { icon, metadata, name, steps } = item;
    return [{ type: "progress", icon, metadata, name, steps: (steps ?? []).filter(isThere).map(readStep) }];
  }
  return [];
}

/** The parts of a saved answer. Older answers have only their text. */
export function contentV2ToParts(content?: readonly ContentV2Item[] | null, text?: string | null): MessagePart[] {
  const sizes = new ImageSizes();
  const parts: MessagePart[] = [];
  for (const item of Array.isArray(content) ? content : []) {
    try {
      parts.push(...itemParts(item, parts.length, sizes));
    } catch {
      // What can't be read must not keep the rest of the chat from opening.
    }
  }
  return sizes.apply(parts.length > 0 || !text ? parts : answerParts(text));
}
