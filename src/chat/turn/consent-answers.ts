import { focusManager } from "@tanstack/react-query";

import { useEffect, useState } from "react";
import * as v from "valibot";

import { replyToVideoConsent, type VideoConsentReply } from "@/api/chats";
import { describeError, ServiceError } from "@/api/errors";
import { accountStore, untilSignOut } from "@/utils/stores";

import type { MessagePart } from "../parts/message-part";
import type { ThreadMessage } from "../tree/message-tree";
import type { ChatSession } from "./chat-session";
import { refreshChat } from "./refresh-chat";
import { deadlineOf, readVideoQuestions, type ConsentAnswer, type VideoQuestions } from "./video-questions";

/** One that was on its way when the app ended may not have arrived, so the question is asked again. */
const SentAnswerSchema = v.object({
  kind: v.picklist(["accepted", "declined", "stopped"]),
  at: v.number(),
  aspectRatio: v.optional(v.string()),
  isSent: v.literal(true),
});

type Answers = { answers: Readonly<Record<string, ConsentAnswer | undefined>> };

/** By the question's `ircid`. */
const useAnswers = accountStore<Answers>()(() => ({ answers: {} }), {
  name: "video-consents",
  kept: { answers: v.record(v.string(), v.fallback(v.optional(SentAnswerSchema), undefined)) },
});

/** Of older ones the chat itself tells enough. */
const MOST_ANSWERS = 100;

const answerTo = (ircid: string) => useAnswers.getState().answers[ircid];

function keepAnswer(ircid: string, answer: ConsentAnswer): void {
  const { [ircid]: _before, ...others } = useAnswers.getState().answers;
  const latest = Object.entries(others).slice(1 - MOST_ANSWERS);
  useAnswers.setState({ answers: Object.fromEntries([...latest, [ircid, answer]]) });
}

const isOpen = (answer: ConsentAnswer | undefined) => answer === undefined || answer.kind === "failed";

/** Why the user's answer to a question did not arrive. */
export const useVideoConsentFailure = (ircid: string): string | undefined =>
  useAnswers(({ answers: { [ircid]: answer } }) => (answer?.kind === "failed" ? answer.reason : undefined));

const LONGEST_TIMER_MS = 2 ** 31 - 1;

/** What has become of the videos that an answer proposes, now and whenever that changes. */
export function useVideoQuestions(message: ThreadMessage, parts: readonly MessagePart[]): VideoQuestions {
  const answers = useAnswers((state) => state.answers);
  const [now, setNow] = useState(Date.now);
  const videos = readVideoQuestions(message, parts, answers, now);
  const { changesAt } = videos;
  useEffect(() => {
    if (changesAt === undefined) return;
    const wait = Math.min(Math.max(0, changesAt - Date.now()), LONGEST_TIMER_MS);
    const timer = setTimeout(() => setNow(Date.now()), wait);
    return () => clearTimeout(timer);
  }, [changesAt, now]);
  return videos;
}

/** Sends the user's answer, once. When that fails the question is open again, unless the server no longer has it. */
export async function sendVideoConsent(
  chat: ChatSession,
  choices: Omit<VideoConsentReply, "chatId">,
  isAccepted: boolean,
): Promise<void> {
  const { ircid, aspectRatio } = choices;
  if (!isOpen(answerTo(ircid))) return;
  const kind = isAccepted ? "accepted" : "declined";
  const answer = { kind, at: Date.now(), isSent: false, ...(isAccepted && { aspectRatio }) } as const;
  keepAnswer(ircid, answer);
  try {
    await untilSignOut(replyToVideoConsent({ ...choices, chatId: chat.chatId }, isAccepted));
    settleAnswer(ircid, { isSent: true });
  } catch (failure) {
    if (!(failure instanceof ServiceError && failure.status === 404)) {
      return keepAnswer(ircid, { kind: "failed", reason: describeError(failure) });
    }
    // It has run out, or was answered elsewhere: the chat tells what came of it.
    await refreshChat(chat);
    settleAnswer(ircid, { isSent: true, aspectRatio: undefined });
  }
}

/** Lays these over an answer, which may have been stopped in the meantime. */
function settleAnswer(ircid: string, fields: { isSent?: true; aspectRatio?: undefined; kind?: "stopped" }): void {
  const answer = answerTo(ircid);
  if (answer && answer.kind !== "failed") keepAnswer(ircid, { ...answer, ...fields });
}

/** Nobody waits any more for what an answer proposes or makes. */
export function withdrawVideos(chat: ChatSession, parts: readonly MessagePart[]): void {
  for (const part of parts) {
    if (part.type !== "video-consent") continue;
    const { ircid, defaultAspectRatio: aspectRatio, defaultDuration: duration } = part.consent;
    const answer = answerTo(ircid);
    if (isOpen(answer)) {
      if (Date.now() >= deadlineOf(part.consent)) continue;
      void sendVideoConsent(chat, { ircid, aspectRatio, duration, shouldGenerateAudio: false }, false);
    } else if (answer?.kind === "accepted") settleAnswer(ircid, { kind: "stopped" });
  }
}

const FIRST_PAUSE_MS = 4000;
const LONGEST_PAUSE_MS = 30_000;
const PAUSE_GROWTH = 1.25;

/**
 * The server goes on with a video when the stream of its answer has ended. Some take long or never come, so the chat is
 * loaded at longer and longer pauses, and only while somebody sees it. Gives the function that ends the wait.
 */
export function awaitStoredVideo(chat: ChatSession): () => void {
  let pause = FIRST_PAUSE_MS;
  let timer: ReturnType<typeof setTimeout>;
  function wait() {
    timer = setTimeout(look, pause);
    pause = Math.min(pause * PAUSE_GROWTH, LONGEST_PAUSE_MS);
  }
  function look() {
    if (focusManager.isFocused()) void refreshChat(chat);
    wait();
  }
  const stopWatching = focusManager.subscribe((isInFront) => isInFront && void refreshChat(chat));
  wait();
  return () => {
    stopWatching();
    clearTimeout(timer);
  };
}
