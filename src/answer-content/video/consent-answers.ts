import { replyToVideoConsent, type VideoConsentReply } from "@/api/chats";
import { describeError } from "@/api/errors";
import { accountStore } from "@/utils/stores";

export type VideoConsentStatus = "open" | "accepted" | "declined" | "hidden";

type Answer = {
  status: VideoConsentStatus;
  /** The shape of the video that was accepted. */
  aspectRatio?: string;
};

/** By the proposal's `ircid`. One that nobody answered is open. */
const useAnswers = accountStore<Readonly<Record<string, Answer | undefined>>>()(() => ({}));

/** So long the card still tells what was chosen. */
const HIDE_AFTER_MS: Partial<Record<VideoConsentStatus, number>> = { accepted: 5000, declined: 1500 };

const statusOf = (answer: Answer | undefined): VideoConsentStatus => answer?.status ?? "open";

export const useVideoConsentStatus = (ircid: string): VideoConsentStatus =>
  useAnswers((answers) => statusOf(answers[ircid]));

export const useAcceptedVideoAspectRatio = (ircid: string | undefined): string | undefined =>
  useAnswers((answers) => (ircid === undefined ? undefined : answers[ircid]?.aspectRatio));

export function answerVideoConsent(ircid: string, status: VideoConsentStatus, aspectRatio?: string): void {
  const answer: Answer = status === "accepted" ? { status, aspectRatio } : { status };
  useAnswers.setState({ [ircid]: answer });
  const delay = HIDE_AFTER_MS[status];
  if (delay === undefined) return;
  setTimeout(() => {
    // The size of the video that follows stays known.
    if (useAnswers.getState()[ircid] === answer) useAnswers.setState({ [ircid]: { ...answer, status: "hidden" } });
  }, delay);
}

/** Sends the user's answer, once. What failed is told in words, and the proposal is open again. */
export async function sendVideoConsent(reply: VideoConsentReply, isAccepted: boolean): Promise<string | undefined> {
  const { ircid, aspectRatio } = reply;
  if (statusOf(useAnswers.getState()[ircid]) !== "open") return undefined;
  answerVideoConsent(ircid, isAccepted ? "accepted" : "declined", aspectRatio);
  try {
    await replyToVideoConsent(reply, isAccepted);
    return undefined;
  } catch (failure) {
    answerVideoConsent(ircid, "open");
    return describeError(failure);
  }
}
