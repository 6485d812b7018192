import { onlineManager } from "@tanstack/react-query";

import { refreshLists } from "@/api/cached-lists";
import { QOI } from "@/api/paged-queries";
import { QO } from "@/api/queries";
import type { ChatThread } from "@/api/records";

import { isGenerating } from "../store/chat-store";
import { treeFromThread } from "../tree/saved-thread";
import type { ChatSession } from "./chat-session";

/** A prompt doesn't wait longer for what others have said. */
const LONGEST_WAIT_MS = 3000;
/** Whoever writes later than that may have been elsewhere in between. */
const FRESH_MS = 5 * 60_000;

/** What the server has of a chat now; nothing when that can't be loaded. Without a connection it comes with the next. */
export async function loadThread({ chatId, queryClient }: ChatSession): Promise<ChatThread | undefined> {
  const query = { ...QO.ChatHistoryById(chatId), staleTime: 0 };
  const saved = await queryClient.fetchQuery(query).catch(() => undefined);
  return saved?.data.thread;
}

export async function refreshChatList({ projectId, queryClient }: ChatSession): Promise<void> {
  const { queryKey } = projectId ? QOI.ProjectChats(projectId, "MY_THREADS") : QOI.ChatHistory;
  // What was asked for before would lack the change.
  await queryClient.cancelQueries({ queryKey });
  refreshLists(queryClient, queryKey);
}

/** The server has the chat, so it stands in the lists from now on. */
export function noteStored(chat: ChatSession): void {
  const { isStored, markStored } = chat.chatStore.getState();
  markStored();
  if (!isStored) void refreshChatList(chat);
}

/** Shows what the server has made of the chat. Tells whether that could be loaded. */
export async function refreshChat(chat: ChatSession): Promise<boolean> {
  const thread = await loadThread(chat);
  if (!thread || Object.keys(thread).length === 0) return false;
  noteStored(chat);
  chat.chatStore.getState().mergeSaved(treeFromThread(thread));
  return true;
}

function startRefresh(chat: ChatSession, load: () => Promise<boolean>): Promise<void> {
  const refresh = { startedAt: Date.now(), done: load().then(forgetFailure) };
  function forgetFailure(isLoaded: boolean) {
    if (!isLoaded && chat.refresh === refresh) chat.refresh = undefined;
  }
  chat.refresh = refresh;
  return refresh.done;
}

/**
 * Loads what others have said since, in another tab or on another device: a prompt beside theirs would hide it. This
 * begins at the first key typed, so that sending seldom has to wait.
 */
export function refreshBeforePrompt(chat: ChatSession): void {
  const { isStored, isThreadLoading, messages } = chat.chatStore.getState();
  if (!isStored || isThreadLoading || isGenerating({ messages })) return;
  if (!chat.refresh || Date.now() - chat.refresh.startedAt > FRESH_MS) void startRefresh(chat, () => refreshChat(chat));
}

export async function awaitRefresh({ refresh }: ChatSession): Promise<void> {
  const patience = new Promise((resolve) => setTimeout(resolve, LONGEST_WAIT_MS));
  if (onlineManager.isOnline()) await Promise.race([refresh?.done, patience]);
}

/**
 * After a turn: has the cache, and with it the device, hold what was said. The server may have a prompt whose request
 * failed, and phones cut the connections of an app that the user has left while the server goes on with the answer.
 */
export async function refreshAfterTurn(chat: ChatSession): Promise<void> {
  const { chatId, queryClient } = chat;
  const entry = { queryKey: QO.ChatHistoryById(chatId).queryKey, exact: true };
  await startRefresh(chat, async () => {
    // What was asked for before the end would lack it.
    await queryClient.cancelQueries(entry);
    return refreshChat(chat);
  });
  // The server may still write on an answer that was stopped or cut, so the next opening asks again.
  await queryClient.invalidateQueries({ ...entry, refetchType: "none" });
}
