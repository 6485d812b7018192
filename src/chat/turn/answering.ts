import { setCrashKey } from "@/utils/logger";
import { resetOnSignOut } from "@/utils/stores";

import type { ChatSession } from "./chat-session";

/** A chat for which an answer is being generated, also when no screen shows it. */
export type AnsweringChat = {
  chat: ChatSession;
  /** Aborts the turn's request. */
  controller: AbortController;
};

const answering = new Map<string, AnsweringChat>();

const reportCount = () => setCrashKey("answering_count", answering.size);

/** Registers the running turn of a chat. There is only one for each chat: an earlier one is aborted. */
export function holdAnsweringChat(chatId: string, chat: AnsweringChat): void {
  answering.get(chatId)?.controller.abort();
  answering.set(chatId, chat);
  reportCount();
}

export const findAnsweringChat = (chatId: string | undefined): AnsweringChat | undefined =>
  chatId === undefined ? undefined : answering.get(chatId);

/** Removes the turn, but not a newer one of the same chat. */
export function releaseAnsweringChat(chatId: string, controller: AbortController): void {
  if (answering.get(chatId)?.controller !== controller) return;
  answering.delete(chatId);
  reportCount();
}

resetOnSignOut(() => {
  for (const { controller } of answering.values()) controller.abort();
  answering.clear();
  reportCount();
});
