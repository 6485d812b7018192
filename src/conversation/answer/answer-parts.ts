import {
  isTextPart,
  MAGIC_PROGRESS_NAME,
  type MessagePart,
  type ProgressPart,
  type ReasoningPart,
  type SourceLink,
} from "@/chat/parts/message-part";

import { formatCitations } from "./format-citations";

export type StepPart = ReasoningPart | ProgressPart;

export const isStepPart = (part: MessagePart | undefined): part is StepPart =>
  part?.type === "reasoning" || part?.type === "progress";

const isProgressPart = (part: MessagePart): part is ProgressPart => part.type === "progress";

/** The web sources of an answer, in the order in which its citations count them. */
export function sourcesOf(parts: readonly MessagePart[]): SourceLink[] {
  return parts
    .filter(isProgressPart)
    .flatMap((part) => part.steps)
    .flatMap((step) => step.values)
    .filter((value): value is SourceLink => value.type === "LINK");
}

export const isMagicAnswer = (parts: readonly MessagePart[]): boolean =>
  parts.some((part) => isProgressPart(part) && part.name === MAGIC_PROGRESS_NAME);

/** The answer's text as it is copied. */
export function copyTextOf(parts: readonly MessagePart[]): string {
  return parts
    .filter(isTextPart)
    .map((part) => formatCitations(part.text))
    .join("\n\n")
    .trim();
}

/** The last part that answers in words, or -1. */
export const lastAnswerIndex = (parts: readonly MessagePart[]): number =>
  parts.findLastIndex((part) => isTextPart(part) && part.text.trim() !== "");

/** One view of an answer: a part, or a run of parts that are drawn together. */
export type PartRun = { key: string; kind: MessagePart["type"]; from: number; to: number };

/** Pictures in a row make a gallery, and steps in a row a group. */
function isSameRun(before: MessagePart | undefined, part: MessagePart): boolean {
  if (part.type === "image") return before?.type === "image";
  return isStepPart(part) && isStepPart(before);
}

/** Keeps a view with its state in place while the parts around it change. */
function keyOf(part: MessagePart, index: number): string {
  const fallback = `${part.type}-${index}`;
  switch (part.type) {
    case "products":
    case "services":
    case "reasoning":
      return part.id ?? fallback;
    case "progress":
      return part.steps[0]?.id ?? fallback;
    case "video":
      return `video-${part.url}`;
    case "video-consent":
      return `video-consent-${part.consent.ircid}`;
    default:
      return fallback;
  }
}

/** What a row draws of an answer's parts, in their order. */
export function partRuns(parts: readonly MessagePart[], from: number, to: number): PartRun[] {
  const runs: PartRun[] = [];
  const keys = new Set<string>();
  for (let index = from; index < to; index++) {
    const part = parts[index]!;
    const last = runs.at(-1);
    if (last && isSameRun(parts[index - 1], part)) last.to = index + 1;
    else {
      // The server may send the same id twice.
      const key = keyOf(part, index);
      runs.push({ key: keys.has(key) ? `${key}-${index}` : key, kind: part.type, from: index, to: index + 1 });
      keys.add(key);
    }
  }
  return runs;
}
