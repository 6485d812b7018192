import type { MessagePart, VideoConsent, VideoPart } from "../parts/message-part";
import { isAnswering, type ThreadMessage } from "../tree/message-tree";

/** What the user has said to a proposed video on this device. */
export type ConsentAnswer =
  | {
      /** "stopped": accepted, but nobody waits for the video any more. The server may make it all the same. */
      kind: "accepted" | "declined" | "stopped";
      at: number;
      /** The shape of the video that was accepted. */
      aspectRatio?: string;
      /** Whether the server has taken the answer. */
      isSent: boolean;
    }
  /** It did not arrive, so the question is still open. */
  | { kind: "failed"; reason: string };

/**
 * "accepted" and "declined": just now, and the card still tells. "refused": the server has not made the video that was
 * accepted, or has ended the answer with an error. "gone": nothing is left to show of it.
 */
export type VideoQuestionState =
  "asked" | "accepted" | "declined" | "timedOut" | "making" | "made" | "refused" | "gone";

/** A proposed video of an answer, and what has become of it. */
export type VideoQuestion = {
  consent: VideoConsent;
  state: VideoQuestionState;
  video?: VideoPart;
  aspectRatio?: string;
};

export type VideoQuestions = {
  questions: readonly VideoQuestion[];
  /** The stream of the answer has ended, but the server may still go on with it. */
  isUnfinished: boolean;
  /** When time alone changes one of the states. */
  changesAt?: number;
};

/** So long the card still tells what was chosen. */
const TOLD_MS = { accepted: 5000, declined: 1500 };
/** No video takes longer once it has been accepted. */
const LONGEST_WORK_MS = 15 * 60_000;

type Answers = Readonly<Record<string, ConsentAnswer | undefined>>;

/** Gives each video to the first question before it that may have led to it. */
function videosOf(parts: readonly MessagePart[], answers: Answers): ReadonlyMap<VideoConsent, VideoPart> {
  const found = new Map<VideoConsent, VideoPart>();
  let open: VideoConsent[] = [];
  for (const part of parts) {
    if (part.type === "video-consent") open.push(part.consent);
    if (part.type !== "video") continue;
    const kindOf = ({ ircid }: VideoConsent) => answers[ircid]?.kind;
    const asked =
      open.find((consent) => kindOf(consent) === "accepted" || kindOf(consent) === "stopped") ??
      open.find((consent) => kindOf(consent) !== "declined");
    if (!asked) continue;
    found.set(asked, part);
    open = open.filter((consent) => consent !== asked);
  }
  return found;
}

/** When a question can't be answered any more. */
export const deadlineOf = ({ timestamp, timeout }: VideoConsent): number =>
  timeout > 0 ? timestamp + timeout : Infinity;

/** A state, and when time alone ends it. */
type TimedState = [state: VideoQuestionState, until?: number];

function stateOf(
  consent: VideoConsent,
  answer: ConsentAnswer | undefined,
  { usage, error }: ThreadMessage,
  now: number,
): TimedState {
  // The server tells what an answer cost once it is whole.
  const isWhole = usage !== undefined;
  if (answer?.kind === "declined") {
    const until = answer.at + TOLD_MS.declined;
    return now < until ? ["declined", until] : ["gone"];
  }
  if (error?.type !== undefined) return ["refused"];
  if (answer?.kind === "stopped") return ["gone"];
  if (answer?.kind === "accepted") {
    const [told, made] = [answer.at + TOLD_MS.accepted, answer.at + LONGEST_WORK_MS];
    if (isWhole || now >= made) return ["refused"];
    return now < told ? ["accepted", told] : ["making", made];
  }
  const deadline = deadlineOf(consent);
  if (now >= deadline) return ["timedOut"];
  // Somebody has answered it elsewhere.
  return isWhole ? ["gone"] : ["asked", deadline];
}

const NO_QUESTIONS: VideoQuestions = { questions: [], isUnfinished: false };

/**
 * What has become of the videos that an answer proposes. A question is closed by its answer, its video, its time and the
 * end of the answer, and by nothing else that stands behind it.
 */
export function readVideoQuestions(
  message: ThreadMessage,
  parts: readonly MessagePart[],
  answers: Answers,
  now: number,
): VideoQuestions {
  const consents = parts.flatMap((part) => (part.type === "video-consent" ? part.consent : []));
  if (consents.length === 0) return NO_QUESTIONS;
  const videos = videosOf(parts, answers);
  const changes: number[] = [];
  let latest = 0;
  const questions = consents.map((consent): VideoQuestion => {
    const answer = answers[consent.ircid];
    const said = answer && answer.kind !== "failed" ? answer : undefined;
    const video = videos.get(consent);
    const [state, until = Infinity]: TimedState = video ? ["made"] : stateOf(consent, answer, message, now);
    changes.push(until);
    latest = Math.max(latest, said?.at ?? consent.timestamp + consent.timeout);
    return { consent, state, video, aspectRatio: said?.aspectRatio };
  });
  const end = latest + LONGEST_WORK_MS;
  const isUnfinished = !isAnswering(message) && !message.usage && message.error?.type === undefined && now < end;
  if (isUnfinished) changes.push(end);
  const changesAt = Math.min(...changes);
  return { questions, isUnfinished, changesAt: changesAt === Infinity ? undefined : changesAt };
}

/** Whether the video of a question is on its way. */
export const isBeingMade = ({ state }: VideoQuestion): boolean => state === "accepted" || state === "making";
