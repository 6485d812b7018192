import type { MessagePart, VideoConsent, VideoPart } from "../parts/message-part";
import { isAnswering, type ThreadMessage } from "../tree/message-tree";

/** What the user has chosen for a proposed video on this device. */
export type ConsentChoice =
  | {
      /**
       * "stopped": accepted, but then the user stopped the answer. The server may still make the video. "settled": the
       * server had no such question any more, because another device or an earlier request has answered it.
       */
      kind: "accepted" | "declined" | "stopped" | "settled";
      at: number;
      /** The aspect ratio that the user has accepted. */
      aspectRatio?: string;
      /** Whether the server has received the choice. */
      isSent: boolean;
    }
  /** The choice could not be sent, so the user can choose again. */
  | { kind: "failed"; reason: string };

/**
 * "declining": the server hasn't confirmed it yet. "accepted" and "declined": only for a moment, in which the card
 * confirms the choice. "refused": the server has not made the video that was accepted, or has ended the answer with an
 * error. "gone": there is nothing to show any more.
 */
export type VideoProposalState =
  "asked" | "accepted" | "declining" | "declined" | "timedOut" | "making" | "made" | "refused" | "gone";

/** A video that an answer proposes. The server makes it only if the user agrees. */
export type VideoProposal = {
  consent: VideoConsent;
  state: VideoProposalState;
  video?: VideoPart;
  aspectRatio?: string;
};

export type VideoProposals = {
  proposals: readonly VideoProposal[];
  /** The stream of the answer has ended, but the server may still add a video to it. */
  isUnfinished: boolean;
  /** When one of the states changes because time has passed. */
  changesAt?: number;
};

/** For this long the card confirms the choice. */
const CONFIRMATION_MS = { accepted: 5000, declined: 1500 };
/** A video that has not arrived this long after it was accepted won't come any more. */
const MAX_WORK_MS = 15 * 60_000;
/** The device's clock may be behind the server's by so much. A question then ends before its time seems to be over. */
const CLOCK_TOLERANCE_MS = 10_000;

type Choices = Readonly<Record<string, ConsentChoice | undefined>>;

/** Assigns each video to the first proposal before it that may have led to it. */
function videosOf(parts: readonly MessagePart[], choices: Choices): ReadonlyMap<VideoConsent, VideoPart> {
  const found = new Map<VideoConsent, VideoPart>();
  let open: VideoConsent[] = [];
  for (const part of parts) {
    if (part.type === "video-consent") open.push(part.consent);
    if (part.type !== "video") continue;
    const kindOf = ({ ircid }: VideoConsent) => choices[ircid]?.kind;
    const proposed =
      open.find((consent) => kindOf(consent) === "accepted" || kindOf(consent) === "stopped") ??
      open.find((consent) => kindOf(consent) !== "declined");
    if (!proposed) continue;
    found.set(proposed, part);
    open = open.filter((consent) => consent !== proposed);
  }
  return found;
}

/** Until when the user can choose. */
export const deadlineOf = ({ timestamp, timeout }: VideoConsent): number =>
  timeout > 0 ? timestamp + timeout : Infinity;

/** A state, and until when it lasts if nothing else changes it. */
type TimedState = [state: VideoProposalState, until?: number];

function stateOf(
  consent: VideoConsent,
  choice: ConsentChoice | undefined,
  { usage, error }: ThreadMessage,
  now: number,
): TimedState {
  // The server sends the usage only when an answer is complete.
  const isComplete = usage !== undefined;
  if (choice?.kind === "declined") {
    if (!choice.isSent) return ["declining"];
    const until = choice.at + CONFIRMATION_MS.declined;
    return now < until ? ["declined", until] : ["gone"];
  }
  if (error?.type !== undefined) return ["refused"];
  if (choice?.kind === "stopped") return ["gone"];
  if (choice?.kind === "settled" && !isComplete) {
    const until = choice.at + MAX_WORK_MS;
    return now < until ? ["making", until] : ["gone"];
  }
  if (choice?.kind === "accepted") {
    if (!choice.isSent) return ["accepted"];
    const [confirmedUntil, madeUntil] = [choice.at + CONFIRMATION_MS.accepted, choice.at + MAX_WORK_MS];
    if (isComplete || now >= madeUntil) return ["refused"];
    return now < confirmedUntil ? ["accepted", confirmedUntil] : ["making", madeUntil];
  }
  const deadline = deadlineOf(consent);
  const almostOver = deadline - CLOCK_TOLERANCE_MS;
  if (now >= (isComplete ? almostOver : deadline)) return ["timedOut"];
  // If the answer is complete before that, the user has chosen on another device.
  return isComplete ? ["gone"] : ["asked", now < almostOver ? almostOver : deadline];
}

const NO_PROPOSALS: VideoProposals = { proposals: [], isUnfinished: false };

/**
 * The state of each video that an answer proposes. It depends on the user's choice, the video, the time and the end of
 * the answer, but not on other parts that follow the proposal.
 */
export function readVideoProposals(
  message: ThreadMessage,
  parts: readonly MessagePart[],
  choices: Choices,
  now: number,
): VideoProposals {
  const consents = parts.flatMap((part) => (part.type === "video-consent" ? part.consent : []));
  if (consents.length === 0) return NO_PROPOSALS;
  const videos = videosOf(parts, choices);
  const changes: number[] = [];
  let latest = 0;
  const proposals = consents.map((consent): VideoProposal => {
    const choice = choices[consent.ircid];
    const sentChoice = choice && choice.kind !== "failed" ? choice : undefined;
    const video = videos.get(consent);
    const [state, until = Infinity]: TimedState = video ? ["made"] : stateOf(consent, choice, message, now);
    changes.push(until);
    latest = Math.max(latest, sentChoice?.at ?? consent.timestamp + consent.timeout);
    return { consent, state, video, aspectRatio: sentChoice?.aspectRatio };
  });
  const end = latest + MAX_WORK_MS;
  const isUnfinished = !isAnswering(message) && !message.usage && message.error?.type === undefined && now < end;
  if (isUnfinished) changes.push(end);
  const changesAt = Math.min(...changes);
  return { proposals, isUnfinished, changesAt: changesAt === Infinity ? undefined : changesAt };
}

export const isBeingMade = ({ state }: VideoProposal): boolean => state === "accepted" || state === "making";
