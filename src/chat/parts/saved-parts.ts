import type { ContentV2Item, StreamDelta } from "@/api/records";

import type { MessagePart } from "./message-part";
import { ZephalPartBuffer } from "./part-buffer";

/** The server has saved some reasoning with the word "null" in front of it. */
const NULL_PREFIX = /^null(?=[A-Z])/;

const isPresent = <T>(entry: T | null | undefined): entry is T => entry !== null && entry !== undefined;

/** Turns a saved item back into deltas, so that saved and streamed answers are read by the same code. */
function* deltasOf(item: ContentV2Item, nextIndex: () => number): Generator<StreamDelta> {
  if (item.type === "TEXT") {
    const reasoning = item.reasoning?.content?.replace(NULL_PREFIX, "");
    if (reasoning) yield { type: "reasoning", index: nextIndex(), reasoning };
    if (item.text) yield { type: "text", index: nextIndex(), text: item.text };
  } else if (item.type === "TOOL_RESULT") {
    for (const { function: tool, toolCallId, content: result } of item.toolResults.filter(isPresent)) {
      const toolCallResult = { function: tool, index: 0, toolCallId, result };
      yield { type: "toolCallResult", index: nextIndex(), toolCallResult };
    }
  } else if (item.type === "PROGRESS") {
    const { type: _, steps, ...progress } = item;
    const index = nextIndex();
    yield { type: "progress", index, progress };
    for (const [place, step] of (steps ?? []).filter(isPresent).entries()) {
      yield { type: "progress", index, progress: { steps: { ...step, index: place } } };
    }
  }
}

/** The parts of a saved answer. Older answers have only `text`. */
export function contentV2ToParts(content?: readonly ContentV2Item[] | null, text?: string | null): MessagePart[] {
  const buffer = new ZephalPartBuffer({ isSaved: true });
  let count = 0;
  for (const item of Array.isArray(content) ? content : []) {
    try {
      for (const delta of deltasOf(item, () => count++)) buffer.apply(delta);
    } catch {
      // Skip an invalid item, or the whole chat could not be opened.
    }
  }
  if (text && buffer.parts().length === 0) buffer.apply({ type: "text", index: count, text });
  return buffer.complete();
}
