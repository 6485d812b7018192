import type { StreamDelta } from "@/api/records";

import { readGravityResult } from "./gravity-results";
import { ImageSizes } from "./generated-media";
import { mayHoldParts } from "./inline-markup";
import { InlineTagReader } from "./inline-tags";
import { MAGIC_PROGRESS_NAME, type MessagePart, type ProgressPart } from "./message-part";
import { readStep } from "./progress-steps";

type DeltaOf<Type extends StreamDelta["type"]> = Extract<StreamDelta, { type: Type }>;

const TOOLS_WITH_RESULTS = ["craft_tool", "image_generation_tool", "product_search_tool", "service_search_tool"];

/** The content of one index of the answer. Tool results have a second index; they come after the other content. */
type Entry = {
  readonly index: number;
  readonly toolIndex: number;
  parts: MessagePart[];
  /** Splits the entry's text into parts while it arrives. */
  text?: InlineTagReader;
  tool?: { name: string; id: string; content: string };
};

const NO_TOOL = -1;
const NO_PARTS: MessagePart[] = [];

/** Turns the deltas of an answer into display parts. A part that no longer changes stays the same object. */
export class ZephalPartBuffer {
  /** In the order of their indices. */
  private readonly entries: Entry[] = [];
  private readonly sizes = new ImageSizes();
  /** The entry whose text is still arriving. The texts of all others are complete. */
  private growingEntry?: Entry;
  private readonly isSaved: boolean;

  /** With `isSaved`, times in the answer are read from it instead of the clock. */
  constructor({ isSaved = false } = {}) {
    this.isSaved = isSaved;
  }

  apply(delta: StreamDelta): MessagePart[] {
    if (delta.type === "text") this.addText(delta);
    if (delta.type === "reasoning") this.addReasoning(delta);
    if (delta.type === "progress") this.addProgress(delta);
    // A tool call ends the text before it.
    if (delta.type === "toolCall") this.endText();
    if (delta.type === "toolCallResult") this.addToolResult(delta);
    return this.parts();
  }

  /** Adds the model that magic has chosen. */
  applyModel(model: string): MessagePart[] {
    this.replaceParts((part) =>
      part.type === "progress" && part.name === MAGIC_PROGRESS_NAME
        ? { ...part, metadata: { ...part.metadata, model } }
        : part,
    );
    return this.parts();
  }

  /** Ends the answer. */
  complete(): MessagePart[] {
    this.endText();
    this.replaceParts((part) => (part.type === "reasoning" ? { ...part, state: "done" } : part));
    return this.parts();
  }

  parts(): MessagePart[] {
    return this.sizes.apply(NO_PARTS.concat(...this.entries.map(({ parts }) => parts)));
  }

  private addText({ index, text }: DeltaOf<"text">): void {
    if (!text) return;
    const entry = this.entryAt(index);
    // Most texts hold only markdown. Looking through all of a long chat line by line would take a phone seconds.
    if (this.isSaved && text.trim() && !mayHoldParts(text)) return this.setPart(entry, { type: "text", text });
    entry.text ??= new InlineTagReader({ isStreaming: !this.isSaved });
    this.growText(entry, entry.text, text);
  }

  private addReasoning({ index, reasoning }: DeltaOf<"reasoning">): void {
    if (!reasoning) return;
    const entry = this.entryAt(index);
    const [part] = entry.parts;
    const text = part?.type === "reasoning" ? part.text + reasoning : reasoning;
    this.setPart(entry, { type: "reasoning", id: `reasoning-${index}`, state: "streaming", text });
  }

  private addProgress({ index, progress }: DeltaOf<"progress">): void {
    if (!progress) return;
    const entry = this.entryAt(index);
    const [part] = entry.parts;
    const before: ProgressPart = part?.type === "progress" ? part : { type: "progress", steps: [] };
    const steps = [...before.steps];
    const step = progress.steps;
    if (step && Number.isInteger(step.index) && Number(step.index) >= 0) {
      steps[Math.min(Number(step.index), steps.length)] = readStep(step);
    }
    this.setPart(entry, {
      type: "progress",
      icon: progress.icon ?? before.icon,
      metadata: progress.metadata ?? before.metadata,
      name: progress.name ?? before.name,
      steps,
    });
  }

  private addToolResult({ index, toolCallResult }: DeltaOf<"toolCallResult">): void {
    if (!toolCallResult) return;
    const { function: tool, index: toolIndex, toolCallId, delta, result } = toolCallResult;
    const isTracked = TOOLS_WITH_RESULTS.includes(tool?.name ?? "");
    const entry = isTracked ? this.entryAt(index, toolIndex) : this.findEntry(index, toolIndex);
    const name = entry?.tool?.name ?? tool?.name ?? "";
    if (name !== "craft_tool") this.endText();
    if (!entry) return;
    // The first delta names the tool, often without content. The next ones may not name it.
    entry.tool ??= { name, id: toolCallId ?? `tool-${index}-${toolIndex}`, content: "" };
    // The server may send null for missing fields.
    const piece = result || delta;
    if (!piece) return;

    if (name === "craft_tool") {
      if (result || !entry.text) entry.text = new InlineTagReader();
      return this.growText(entry, entry.text, piece);
    }
    entry.tool.content = result ? result : entry.tool.content + piece;
    // Parsing the JSON after each piece would be slow, so only do it when it may be complete.
    if (result || piece.trimEnd().endsWith("}")) this.readJsonResult(entry, entry.tool);
  }

  private readJsonResult(entry: Entry, { name, id, content }: NonNullable<Entry["tool"]>): void {
    if (name === "image_generation_tool") return this.sizes.read(content);
    const part = readGravityResult(name, content, id);
    const [before] = entry.parts;
    const receivedAt = before && "receivedAt" in before ? before.receivedAt : Date.now();
    entry.parts = part ? [this.isSaved ? part : { ...part, receivedAt }] : [];
  }

  private growText(entry: Entry, reader: InlineTagReader, text: string): void {
    if (this.growingEntry !== entry) this.endText();
    this.growingEntry = entry;
    reader.append(text);
    entry.parts = reader.parts(true);
  }

  private endText(): void {
    const entry = this.growingEntry;
    if (entry?.text) entry.parts = entry.text.parts(false);
    this.growingEntry = undefined;
  }

  private setPart(entry: Entry, part: MessagePart): void {
    this.endText();
    entry.text = undefined;
    entry.parts = [part];
  }

  private replaceParts(change: (part: MessagePart) => MessagePart): void {
    for (const entry of this.entries) entry.parts = entry.parts.map(change);
  }

  private findEntry(index: number, toolIndex = NO_TOOL): Entry | undefined {
    return this.entries.findLast((entry) => entry.index === index && entry.toolIndex === toolIndex);
  }

  private entryAt(index: number, toolIndex = NO_TOOL): Entry {
    const found = this.findEntry(index, toolIndex);
    if (found) return found;
    const entry: Entry = { index, toolIndex, parts: [] };
    const before = this.entries.findLastIndex(
      (other) => other.index < index || (other.index === index && other.toolIndex < toolIndex),
    );
    this.entries.splice(before + 1, 0, entry);
    return entry;
  }
}
