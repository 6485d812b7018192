/*
 * Folds deltas into one content item for each part index. Text, reasoning and tool output grow by
 * appending to the item already kept, while a progress step is put in its place.
 */
import type { ContentV2Item, StreamDelta } from "../../src/api/generated/types.gen.ts";

/** Turns the deltas of an answer into the content of the stored message. */
export function createRecorder() {
  const items = new Map<number, ContentV2Item>();

  return {
    add(delta: StreamDelta) {
      // A call by itself leaves no item. The tool's name comes with its result deltas.
      if (delta.type === "toolCall") return;
      const { index } = delta;
      const item = items.get(index);
      if (delta.type === "text") {
        const before = item?.type === "TEXT" ? (item.text ?? "") : "";
        items.set(index, { type: "TEXT", text: before + delta.text });
      } else if (delta.type === "reasoning") {
        const before = item?.type === "TEXT" ? (item.reasoning?.content ?? "") : "";
        items.set(index, { type: "TEXT", reasoning: { content: before + delta.reasoning } });
      } else if (delta.type === "progress") {
        const { steps: step, ...progress } = delta.progress;
        const steps = item?.type === "PROGRESS" ? [...(item.steps ?? [])] : [];
        // The finished step has the same index as the running one and so replaces it.
        if (step) steps[step.index ?? steps.length] = step;
        items.set(index, { type: "PROGRESS", ...progress, steps });
      } else {
        const { function: tool, delta: text = "", result, toolCallId } = delta.toolCallResult;
        const before = item?.type === "TOOL_RESULT" ? (item.toolResults[0]?.content ?? "") : "";
        // A complete result replaces the pieces gathered so far.
        const toolResult = { function: tool ?? { name: "" }, toolCallId, content: result ?? before + text };
        items.set(index, { type: "TOOL_RESULT", toolResults: [toolResult] });
      }
    },
    // A map keeps insertion order, so the items are sorted by index.
    content: (): ContentV2Item[] => [...items].sort(([a], [b]) => a - b).map(([, item]) => item),
  };
}
