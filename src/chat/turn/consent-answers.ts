import { replyToVideoConsent, type VideoConsentReply } from "@/api/chats";
import { describeError, ServiceError } from "@/api/errors";
import { accountStore } from "@/utils/stores";

import type { MessagePart, VideoConsent } from "../parts/message-part";
import { takeInNews } from "./catch-up";
import type { ChatSession } from "./chat-session";

export type VideoConsentStatus = "open" | "accepted" | "declined" | "hidden";

type Answer = {
  status: VideoConsentStatus;
  /** Whether a video is to come of it; missing while the user has not said so here. */
  isWanted?: boolean;
  answeredAt?: number;
  /** The shape of the video that was accepted. */
  aspectRatio?: string;
  /** Why the user's answer did not arrive. */
  failure?: string;
};

/** By the proposal's `ircid`. One that nobody answered is open. */
const useAnswers = accountStore<Readonly<Record<string, Answer | undefined>>>()(() => ({}));

/** So long the card still tells what was chosen. */
const HIDE_AFTER_MS = { accepted: 5000, declined: 1500 };

const statusOf = (answer: Answer | undefined): VideoConsentStatus => answer?.status ?? "open";

export const useVideoConsentStatus = (ircid: string): VideoConsentStatus =>
  useAnswers((answers) => statusOf(answers[ircid]));

export const useVideoConsentFailure = (ircid: string): string | undefined =>
  useAnswers((answers) => answers[ircid]?.failure);

export const useAcceptedVideoAspectRatio = (ircid: string | undefined): string | undefined =>
  useAnswers((answers) => (ircid === undefined ? undefined : answers[ircid]?.aspectRatio));

/** Nothing when the user has not answered the proposal on this device, or before the app was started. */
export const useIsVideoWanted = (ircid: string | undefined): boolean | undefined =>
  useAnswers((answers) => (ircid === undefined ? undefined : answers[ircid]?.isWanted));

function answerVideoConsent(ircid: string, status: keyof typeof HIDE_AFTER_MS, aspectRatio: string): void {
  const isWanted = status === "accepted";
  const answer: Answer = { status, isWanted, answeredAt: Date.now(), ...(isWanted && { aspectRatio }) };
  useAnswers.setState({ [ircid]: answer });
  setTimeout(() => {
    // The size of the video that follows stays known.
    if (useAnswers.getState()[ircid] === answer) useAnswers.setState({ [ircid]: { ...answer, status: "hidden" } });
  }, HIDE_AFTER_MS[status]);
}

/** Sends the user's answer, once. When that fails the proposal is open again, unless it is over. */
export async function sendVideoConsent(
  chat: ChatSession,
  choices: Omit<VideoConsentReply, "chatId">,
  isAccepted: boolean,
): Promise<void> {
  const { ircid, aspectRatio } = choices;
  if (statusOf(useAnswers.getState()[ircid]) !== "open") return;
  answerVideoConsent(ircid, isAccepted ? "accepted" : "declined", aspectRatio);
  try {
    await replyToVideoConsent({ ...choices, chatId: chat.chatId }, isAccepted);
  } catch (failure) {
    if (!(failure instanceof ServiceError && failure.status === 404)) {
      return useAnswers.setState({ [ircid]: { status: "open", failure: describeError(failure) } });
    }
    // It has run out, or was answered elsewhere: the chat tells what came of it.
    await takeInNews(chat);
    useAnswers.setState({ [ircid]: { status: "hidden", isWanted: isAccepted, answeredAt: Date.now() } });
  }
}

const giveUp = (ircid: string) =>
  useAnswers.setState(({ [ircid]: answer }) => ({ [ircid]: { ...answer, status: "hidden", isWanted: false } }));

/** Nobody waits any more for what an answer proposes or makes. */
export function withdrawVideos(chat: ChatSession, parts: readonly MessagePart[]): void {
  for (const part of parts) {
    if (part.type !== "video-consent") continue;
    const { ircid, defaultAspectRatio: aspectRatio, defaultDuration: duration } = part.consent;
    if (statusOf(useAnswers.getState()[ircid]) === "open") {
      void sendVideoConsent(chat, { ircid, aspectRatio, duration, shouldGenerateAudio: false }, false);
    } else giveUp(ircid);
  }
}

const LOOK_AGAIN_MS = 4000;
/** No video takes longer once it has been accepted. */
const LONGEST_WORK_MS = 15 * 60_000;

/** The service goes on with a video when the stream of its answer has ended. Gives the function that ends the wait. */
export function awaitStoredVideo(chat: ChatSession, { ircid, timestamp, timeout }: VideoConsent): () => void {
  const { answeredAt = timestamp + timeout } = useAnswers.getState()[ircid] ?? {};
  const end = setTimeout(() => giveUp(ircid), Math.max(0, answeredAt + LONGEST_WORK_MS - Date.now()));
  const looks = setInterval(() => void takeInNews(chat), LOOK_AGAIN_MS);
  return () => {
    clearTimeout(end);
    clearInterval(looks);
  };
}
