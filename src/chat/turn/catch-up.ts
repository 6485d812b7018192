import { onlineManager } from "@tanstack/react-query";

import { QOI } from "@/api/paged-queries";
import { QO } from "@/api/queries";
import type { ChatThread } from "@/api/records";

import { treeFromThread } from "../tree/saved-thread";
import type { ChatSession } from "./chat-session";

/** A prompt doesn't wait longer for what others have said. */
const LONGEST_WAIT_MS = 3000;
/** Who types for longer may have been elsewhere in between. */
const NEWS_FRESH_MS = 30_000;

/** What the service has of a chat now; nothing when that can't be loaded. Without a connection it comes with the next. */
export async function loadThread({ chatId, queryClient }: ChatSession): Promise<ChatThread | undefined> {
  const query = { ...QO.ChatHistoryById(chatId), staleTime: 0 };
  const saved = await queryClient.fetchQuery(query).catch(() => undefined);
  return saved?.data.thread;
}

export function refreshChatList({ projectId, queryClient }: ChatSession): void {
  const { queryKey } = projectId ? QOI.ProjectChats(projectId, "MY_THREADS") : QOI.ChatHistory;
  void queryClient.invalidateQueries({ queryKey, exact: true });
}

/** The service has the chat, so it stands in the lists from now on. */
export function noteStored(chat: ChatSession): void {
  const { isStored, markStored } = chat.chatStore.getState();
  markStored();
  if (!isStored) refreshChatList(chat);
}

/** Shows what the service has made of the chat, if it can be reached. */
export async function takeInNews(chat: ChatSession): Promise<void> {
  const thread = await loadThread(chat);
  if (!thread || Object.keys(thread).length === 0) return;
  noteStored(chat);
  chat.chatStore.getState().takeIn(treeFromThread(thread));
}

/**
 * Asks what others have said since, in another tab or on another device: a prompt beside their words would hide them.
 * It is asked at the first key typed, so that sending seldom has to wait for it.
 */
export function askForNews(chat: ChatSession): void {
  const { isStored, isThreadLoading, isGenerating } = chat.chatStore.getState();
  if (!isStored || isThreadLoading || isGenerating) return;
  if (!chat.news || Date.now() - chat.news.askedAt > NEWS_FRESH_MS) {
    chat.news = { askedAt: Date.now(), arrival: takeInNews(chat) };
  }
}

export async function hearNews(chat: ChatSession): Promise<void> {
  const patience = new Promise((resolve) => setTimeout(resolve, LONGEST_WAIT_MS));
  if (onlineManager.isOnline()) await Promise.race([chat.news?.arrival, patience]);
  chat.news = undefined;
}

/**
 * After a turn: has the cache, and with it the device, hold what was said. The service may have a prompt whose request
 * failed, and phones cut the connections of an app that the user has left while the service goes on with the answer.
 */
export async function catchUp(chat: ChatSession): Promise<void> {
  const { chatId, chatStore, queryClient } = chat;
  const entry = { queryKey: QO.ChatHistoryById(chatId).queryKey, exact: true };
  // What was asked for before the end would lack it.
  await queryClient.cancelQueries(entry);
  const arrival = takeInNews(chat);
  // Whoever has written the next prompt meanwhile needn't wait once more.
  if (chatStore.getState().input) chat.news = { askedAt: Date.now(), arrival };
  await arrival;
  // The service may still write on an answer that was stopped or cut, so the next opening asks again.
  await queryClient.invalidateQueries({ ...entry, refetchType: "none" });
}
