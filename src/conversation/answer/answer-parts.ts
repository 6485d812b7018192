import type { MediaKind } from "@/answer-content/media-size";
import { isTextPart, type MessagePart, type ProgressPart, type SourceLink } from "@/chat/parts/message-part";
import { isAnswering, type ThreadMessage } from "@/chat/tree/message-tree";
import { isBeingMade, type VideoQuestions } from "@/chat/turn/video-questions";
import { findMediaModel } from "@/models/media-models";

import { copiedText } from "./copied-text";
import {
  generatesMedia,
  isMagicPart,
  isStepPart,
  isVideoWork,
  linksOf,
  type StepPart,
  type VideoOutcome,
} from "./steps/step-kinds";

const isProgressPart = (part: MessagePart): part is ProgressPart => part.type === "progress";

/** The web sources of an answer, in the order in which its citations count them. */
export const sourcesOf = (parts: readonly MessagePart[]): SourceLink[] =>
  parts.filter(isProgressPart).flatMap((part) => linksOf(part.steps));

export const isMagicAnswer = (parts: readonly MessagePart[]): boolean =>
  parts.some((part) => isProgressPart(part) && isMagicPart(part));

/** The answer's text as it is copied. */
export function copyTextOf(parts: readonly MessagePart[]): string {
  return parts
    .filter(isTextPart)
    .map((part) => copiedText(part.text))
    .join("\n\n")
    .trim();
}

/** Whether there is something to copy. */
export const hasCopyText = (parts: readonly MessagePart[]): boolean =>
  parts.some((part) => isTextPart(part) && copiedText(part.text).trim() !== "");

/** The last part that answers in words, or -1. */
export const lastAnswerIndex = (parts: readonly MessagePart[]): number =>
  parts.findLastIndex((part) => isTextPart(part) && part.text.trim() !== "");

/** One view of an answer: a part, or a run of parts that are drawn together. */
export type PartGroup = {
  key: string;
  /** The first of them. */
  part: MessagePart;
  /** Its place among the parts, and the one behind the last. */
  from: number;
  to: number;
};

/** Pictures in a row make a gallery, and steps in a row a group. */
function isSameGroup(before: MessagePart | undefined, part: MessagePart): boolean {
  if (part.type === "image") return before?.type === "image";
  return isStepPart(part) && isStepPart(before);
}

/** What a part is known by, wherever it stands. */
function identityOf(part: MessagePart): string | undefined {
  switch (part.type) {
    case "products":
    case "services":
    case "reasoning":
      return part.id;
    case "progress":
      return part.steps[0]?.id;
    case "video":
      return `video-${part.url}`;
    case "video-consent":
      return `video-consent-${part.consent.ircid}`;
    case "text":
    case "image":
    case "craft":
      return undefined;
  }
}

/** A key for each part, which keeps its view with its state in place while the parts around it change. */
function keysOf(parts: readonly MessagePart[]): string[] {
  const taken = new Set<string>();
  return parts.map((part, index) => {
    const key = identityOf(part) ?? `${part.type}-${index}`;
    // The server may send the same id twice.
    const unique = taken.has(key) ? `${key}-${index}` : key;
    taken.add(unique);
    return unique;
  });
}

/** What a row draws of an answer's parts, in their order. */
export function groupParts(parts: readonly MessagePart[], from: number, to: number): PartGroup[] {
  const keys = keysOf(parts);
  const runs: PartGroup[] = [];
  for (let index = from; index < to; index++) {
    const part = parts[index]!;
    const last = runs.at(-1);
    if (last && isSameGroup(parts[index - 1], part)) last.to = index + 1;
    else runs.push({ key: keys[index]!, part, from: index, to: index + 1 });
  }
  return runs;
}

/** One step of an answer among those that follow each other. */
export type AnswerStep = {
  key: string;
  part: StepPart;
  /** Answer text follows the step. */
  isSuperseded: boolean;
  /** Only of a step that works on a video. */
  video?: VideoOutcome;
};

/** A step may say that it has made a video when there is none: nobody has agreed to it, or it was stopped. */
function videoOutcome(
  behind: readonly MessagePart[],
  { questions }: VideoQuestions,
  isUnderWay: boolean,
): VideoOutcome {
  if (behind.some(({ type }) => type === "video")) return "made";
  return (questions.length > 0 ? questions.some(isBeingMade) : isUnderWay) ? "making" : "missing";
}

export function answerSteps(
  message: ThreadMessage,
  parts: readonly MessagePart[],
  { from, to }: Pick<PartGroup, "from" | "to">,
  videos: VideoQuestions,
): AnswerStep[] {
  const keys = keysOf(parts);
  const answerIndex = lastAnswerIndex(parts);
  return parts.slice(from, to).flatMap((part, place): AnswerStep | [] => {
    if (!isStepPart(part)) return [];
    const index = from + place;
    const video = isVideoWork(part) ? videoOutcome(parts.slice(index), videos, isAnswering(message)) : undefined;
    return { part, key: keys[index]!, isSuperseded: index < answerIndex, video };
  });
}

/** What an answer's steps say that they make. */
export const stepMedia = (parts: readonly MessagePart[]): MediaKind | undefined =>
  parts
    .flatMap((part) => (part.type === "progress" ? part.steps : []))
    .map(generatesMedia)
    .find((kind) => kind !== undefined);

/** A picture or video that an answer is still making. */
export type PendingMedia = { key: string; kind: MediaKind; aspectRatio?: string };

/** A video that waits for the user's consent isn't being made yet. */
export function pendingMedia(
  message: ThreadMessage,
  parts: readonly MessagePart[],
  { questions }: VideoQuestions,
): PendingMedia[] {
  const { mediaAspectRatio, mediaModelId } = message;
  if (questions.length > 0) {
    return questions
      .filter(isBeingMade)
      .map(({ consent, aspectRatio = mediaAspectRatio }) => ({ key: consent.ircid, kind: "video", aspectRatio }));
  }
  if (!isAnswering(message) || parts.some(({ type }) => type === "image" || type === "video")) return [];
  const kind = stepMedia(parts) ?? findMediaModel(mediaModelId)?.kind;
  return kind ? [{ key: kind, kind, aspectRatio: mediaAspectRatio }] : [];
}
