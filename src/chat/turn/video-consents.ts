import { focusManager } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import * as v from "valibot";

import { replyToVideoConsent, type VideoConsentReply } from "@/api/chats";
import { describeError, hasStatus } from "@/api/errors";
import { accountStore, untilSignOut } from "@/utils/stores";

import type { MessagePart } from "../parts/message-part";
import type { ThreadMessage } from "../tree/message-tree";
import type { ChatSession } from "./chat-session";
import { refreshChat } from "./refresh-chat";
import { deadlineOf, readVideoProposals, type ConsentChoice, type VideoProposals } from "./video-proposals";

/** A choice that wasn't sent before the app was closed is not stored, so that the user can choose again. */
const SentChoiceSchema = v.object({
  kind: v.picklist(["accepted", "declined", "stopped", "settled"]),
  at: v.number(),
  aspectRatio: v.optional(v.string()),
  isSent: v.literal(true),
});

type Choices = { choices: Readonly<Record<string, ConsentChoice | undefined>> };

/** The user's choices, by the `ircid` of the proposal. */
const useConsentChoices = accountStore<Choices>()(() => ({ choices: {} }), {
  name: "video-consents",
  kept: { choices: v.record(v.string(), v.fallback(v.optional(SentChoiceSchema), undefined)) },
});

/** Older choices aren't needed: by then the chat itself contains the video, or won't get one. */
const MAX_CHOICES = 100;

const choiceFor = (ircid: string) => useConsentChoices.getState().choices[ircid];

function storeChoice(ircid: string, choice: ConsentChoice): void {
  const { [ircid]: _before, ...others } = useConsentChoices.getState().choices;
  const latest = Object.entries(others).slice(1 - MAX_CHOICES);
  useConsentChoices.setState({ choices: Object.fromEntries([...latest, [ircid, choice]]) });
}

const isOpen = (choice: ConsentChoice | undefined) => choice === undefined || choice.kind === "failed";

/** Why the user's choice could not be sent. */
export const useVideoConsentFailure = (ircid: string): string | undefined =>
  useConsentChoices(({ choices }) => {
    const choice = choices[ircid];
    return choice?.kind === "failed" ? choice.reason : undefined;
  });

const MAX_TIMEOUT_MS = 2 ** 31 - 1;

/** The videos that an answer proposes. Their states also change when time passes. */
export function useVideoProposals(message: ThreadMessage, parts: readonly MessagePart[]): VideoProposals {
  const choices = useConsentChoices((state) => state.choices);
  const [now, setNow] = useState(Date.now);
  const videos = readVideoProposals(message, parts, choices, now);
  const { changesAt } = videos;
  useEffect(() => {
    if (changesAt === undefined) return;
    const wait = Math.min(Math.max(0, changesAt - Date.now()), MAX_TIMEOUT_MS);
    const timer = setTimeout(() => setNow(Date.now()), wait);
    return () => clearTimeout(timer);
  }, [changesAt, now]);
  return videos;
}

/** Sends the user's choice, only once. If that fails the user can choose again, unless the proposal has expired. */
export async function sendVideoConsent(
  chat: ChatSession,
  choices: Omit<VideoConsentReply, "chatId">,
  isAccepted: boolean,
): Promise<void> {
  const { ircid, aspectRatio } = choices;
  if (!isOpen(choiceFor(ircid))) return;
  const kind = isAccepted ? "accepted" : "declined";
  const choice = { kind, at: Date.now(), isSent: false, ...(isAccepted && { aspectRatio }) } as const;
  storeChoice(ircid, choice);
  try {
    await untilSignOut(replyToVideoConsent({ ...choices, chatId: chat.chatId }, isAccepted));
    updateChoice(ircid, { isSent: true, at: Date.now() });
  } catch (failure) {
    if (!hasStatus(failure, 404)) {
      return storeChoice(ircid, { kind: "failed", reason: describeError(failure) });
    }
    // The chat contains the outcome.
    await refreshChat(chat);
    const isStopped = choiceFor(ircid)?.kind === "stopped";
    storeChoice(ircid, { kind: isStopped ? "stopped" : "settled", at: Date.now(), isSent: true });
  }
}

/** Changes some fields of a choice, but not `kind` unless given: it may have become "stopped" in the meantime. */
function updateChoice(ircid: string, fields: { isSent?: true; at?: number; kind?: "stopped" }): void {
  const choice = choiceFor(ircid);
  if (choice && choice.kind !== "failed") storeChoice(ircid, { ...choice, ...fields });
}

/** For an answer that the user stops: declines the videos that it proposes, and stops waiting for accepted ones. */
export function stopVideos(chat: ChatSession, parts: readonly MessagePart[]): void {
  for (const part of parts) {
    if (part.type !== "video-consent") continue;
    const { ircid, defaultAspectRatio: aspectRatio, defaultDuration: duration } = part.consent;
    const choice = choiceFor(ircid);
    if (isOpen(choice)) {
      if (Date.now() >= deadlineOf(part.consent)) continue;
      void sendVideoConsent(chat, { ircid, aspectRatio, duration, shouldGenerateAudio: false }, false);
    } else if (choice?.kind === "accepted") updateChoice(ircid, { kind: "stopped" });
  }
}

const FIRST_PAUSE_MS = 4000;
const MAX_PAUSE_MS = 30_000;
const PAUSE_GROWTH = 1.25;

/**
 * The server may finish a video after the stream of its answer has ended, so this loads the chat again and again: less
 * often the longer it takes, and only while the app is in the foreground. Returns a function that ends it.
 */
export function pollForVideo(chat: ChatSession): () => void {
  let pause = FIRST_PAUSE_MS;
  let timer: ReturnType<typeof setTimeout>;
  function wait() {
    timer = setTimeout(load, pause);
    pause = Math.min(pause * PAUSE_GROWTH, MAX_PAUSE_MS);
  }
  function load() {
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
