import { replyToVideoConsent, type VideoConsentReply } from "@/api/chats";
import { describeError } from "@/api/errors";
import { accountStore } from "@/utils/stores";

export type VideoConsentStatus = "open" | "accepted" | "declined" | "hidden";

type Answer = {
  status: VideoConsentStatus;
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

function answerVideoConsent(ircid: string, status: keyof typeof HIDE_AFTER_MS, aspectRatio: string): void {
  const answer: Answer = status === "accepted" ? { status, aspectRatio } : { status };
  useAnswers.setState({ [ircid]: answer });
  setTimeout(() => {
    // The size of the video that follows stays known.
    if (useAnswers.getState()[ircid] === answer) useAnswers.setState({ [ircid]: { ...answer, status: "hidden" } });
  }, HIDE_AFTER_MS[status]);
}

/** Sends the user's answer, once. When that fails the proposal is open again. */
export async function sendVideoConsent(reply: VideoConsentReply, isAccepted: boolean): Promise<void> {
  const { ircid, aspectRatio } = reply;
  if (statusOf(useAnswers.getState()[ircid]) !== "open") return;
  answerVideoConsent(ircid, isAccepted ? "accepted" : "declined", aspectRatio);
  try {
    await replyToVideoConsent(reply, isAccepted);
  } catch (failure) {
    useAnswers.setState({ [ircid]: { status: "open", failure: describeError(failure) } });
  }
}
