import type { ContentV2Item, StreamDelta } from "@/api/records";

import type { MessagePart } from "./message-part";
import { ZephalPartBuffer } from "./part-buffer";

/** Some saved reasoning begins with the word "null", directly before its text. */
const NULL_PREFIX = /^null(?=[A-Z])/;

const isThere = <T>(entry: T | null | undefined): entry is T => entry !== null && entry !== undefined;

/** What a saved item holds, as it once arrived. */
function* deltasOf(item: ContentV2Item, nextIndex: () => number): Generator<StreamDelta> {
  if (item.type === "TEXT") {
    const reasoning = item.reasoning?.content?.replace(NULL_PREFIX, "");
    if (reasoning) yield { type: "reasoning", index: nextIndex(), reasoning };
    if (item.text) yield { type: "text", index: nextIndex(), text: item.text };
  } else if (item.type === "TOOL_RESULT") {
    for (const { function: tool, toolCallId, content: result } of item.toolResults.filter(isThere)) {
      const toolCallResult = { function: tool, index: 0, toolCallId, result };
      yield { type: "toolCallResult", index: nextIndex(), toolCallResult };
    }
  } else if (item.type === "PROGRESS") {
    const { type: _, steps, ...progress } = item;
    const index = nextIndex();
    yield { type: "progress", index, progress };
    for (const [place, step] of (steps ?? []).filter(isThere).entries()) {
      yield { type: "progress", index, progress: { steps: { ...step, index: place } } };
    }
  }
}

/** The parts of a saved answer: those that it had when it arrived. Older answers have only their text. */
export function contentV2ToParts(content?: readonly ContentV2Item[] | null, text?: string | null): MessagePart[] {
  const buffer = new ZephalPartBuffer({ isSaved: true });
  let count = 0;
  for (const item of Array.isArray(content) ? content : []) {
    try {
      for (const delta of deltasOf(item, () => count++)) buffer.apply(delta);
    } catch {
      // What can't be read must not keep the rest of the chat from opening.
    }
  }
  if (text && buffer.parts().length === 0) buffer.apply({ type: "text", index: count, text });
  return buffer.complete();
}
