import type { MediaKind } from "@/answer-content/media-size";
import { isTextPart, type MessagePart, type ProgressPart, type SourceLink } from "@/chat/parts/message-part";
import { isAnswering, type ThreadMessage } from "@/chat/tree/message-tree";
import { isBeingMade, type VideoProposals } from "@/chat/turn/video-proposals";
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

/** The web sources of an answer. A citation's number is a source's position in this list. */
export const sourcesOf = (parts: readonly MessagePart[]): SourceLink[] =>
  parts.filter(isProgressPart).flatMap((part) => linksOf(part.steps));

export const isMagicAnswer = (parts: readonly MessagePart[]): boolean =>
  parts.some((part) => isProgressPart(part) && isMagicPart(part));

/** The text that copying the answer puts on the clipboard. */
export function copyTextOf(parts: readonly MessagePart[]): string {
  return parts
    .filter(isTextPart)
    .map((part) => copiedText(part.text))
    .join("\n\n")
    .trim();
}

/** Whether there is something to copy. Goes by lines, since the first one usually tells. */
export const hasCopyText = (parts: readonly MessagePart[]): boolean =>
  parts.some((part) => isTextPart(part) && part.text.split("\n").some((line) => copiedText(line).trim() !== ""));

/** The index of the last part with text, or -1. */
export const lastTextIndex = (parts: readonly MessagePart[]): number =>
  parts.findLastIndex((part) => isTextPart(part) && part.text.trim() !== "");

/** The parts of an answer that share one view. Most parts have a view of their own. */
export type PartGroup = {
  key: string;
  /** The first part. */
  part: MessagePart;
  /** The indices of the first part and of the one after the last. */
  from: number;
  to: number;
};

/** Images that follow each other share one view, and so do steps. */
function isSameGroup(before: MessagePart | undefined, part: MessagePart): boolean {
  if (part.type === "image") return before?.type === "image";
  return isStepPart(part) && isStepPart(before);
}

/** An id that stays the same when parts are added before this one. */
function stableIdOf(part: MessagePart): string | undefined {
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

/** React keys for the parts. */
function keysOf(parts: readonly MessagePart[]): string[] {
  const usedKeys = new Set<string>();
  return parts.map((part, index) => {
    const key = stableIdOf(part) ?? `${part.type}-${index}`;
    // The server may send the same id twice.
    const unique = usedKeys.has(key) ? `${key}-${index}` : key;
    usedKeys.add(unique);
    return unique;
  });
}

/** Groups the parts of one row by the views that draw them. */
export function groupParts(parts: readonly MessagePart[], from: number, to: number): PartGroup[] {
  const keys = keysOf(parts);
  const groups: PartGroup[] = [];
  for (let index = from; index < to; index++) {
    const part = parts[index]!;
    const last = groups.at(-1);
    if (last && isSameGroup(parts[index - 1], part)) last.to = index + 1;
    else groups.push({ key: keys[index]!, part, from: index, to: index + 1 });
  }
  return groups;
}

/** One step that the assistant has taken for an answer, such as a web search. */
export type AnswerStep = {
  key: string;
  part: StepPart;
  /** Text of the answer follows the step. */
  isSuperseded: boolean;
  /** Only for a step that makes a video. */
  video?: VideoOutcome;
};

/**
 * What has become of a step's video. The step itself may say that it has made one when there is none, because the user
 * has not agreed to it or has stopped it.
 */
function videoOutcome(
  partsFromStep: readonly MessagePart[],
  { proposals }: VideoProposals,
  isAnswerGrowing: boolean,
): VideoOutcome {
  if (partsFromStep.some(({ type }) => type === "video")) return "made";
  return (proposals.length > 0 ? proposals.some(isBeingMade) : isAnswerGrowing) ? "making" : "missing";
}

export function answerSteps(
  message: ThreadMessage,
  parts: readonly MessagePart[],
  { from, to }: Pick<PartGroup, "from" | "to">,
  videos: VideoProposals,
): AnswerStep[] {
  const keys = keysOf(parts);
  const textIndex = lastTextIndex(parts);
  return parts.slice(from, to).flatMap((part, offset): AnswerStep | [] => {
    if (!isStepPart(part)) return [];
    const index = from + offset;
    const video = isVideoWork(part) ? videoOutcome(parts.slice(index), videos, isAnswering(message)) : undefined;
    return { part, key: keys[index]!, isSuperseded: index < textIndex, video };
  });
}

/** The kind of media that an answer's steps make, by their names. */
export const stepMedia = (parts: readonly MessagePart[]): MediaKind | undefined =>
  parts
    .flatMap((part) => (part.type === "progress" ? part.steps : []))
    .map(generatesMedia)
    .find((kind) => kind !== undefined);

/** An image or video of the answer that is still being made. */
export type PendingMedia = { key: string; kind: MediaKind; aspectRatio?: string };

/** The images and videos for which the answer shows a placeholder. Not a video that still needs the user's consent. */
export function pendingMedia(
  message: ThreadMessage,
  parts: readonly MessagePart[],
  { proposals }: VideoProposals,
): PendingMedia[] {
  const { mediaAspectRatio, mediaModelId } = message;
  if (proposals.length > 0) {
    return proposals
      .filter(isBeingMade)
      .map(({ consent, aspectRatio = mediaAspectRatio }) => ({ key: consent.ircid, kind: "video", aspectRatio }));
  }
  if (!isAnswering(message) || parts.some(({ type }) => type === "image" || type === "video")) return [];
  const kind = stepMedia(parts) ?? findMediaModel(mediaModelId)?.kind;
  return kind ? [{ key: kind, kind, aspectRatio: mediaAspectRatio }] : [];
}
