import { setCrashKey } from "@/utils/logger";
import { resetOnSignOut } from "@/utils/stores";

import type { ChatSession } from "./chat-session";

/** A chat whose answer is under way, whether or not a screen shows it. */
export type AnsweringChat = {
  chat: ChatSession;
  /** Aborts the turn's request. */
  controller: AbortController;
};

const answering = new Map<string, AnsweringChat>();

const reportCount = () => setCrashKey("answering_count", answering.size);

/** Holds a chat while its turn runs. A chat has one turn: an earlier one that still runs is aborted. */
export function holdAnsweringChat(chatId: string, chat: AnsweringChat): void {
  answering.get(chatId)?.controller.abort();
  answering.set(chatId, chat);
  reportCount();
}

export const findAnsweringChat = (chatId: string | undefined): AnsweringChat | undefined =>
  chatId === undefined ? undefined : answering.get(chatId);

/** Ends the hold of this very turn; a newer one's stays. */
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
