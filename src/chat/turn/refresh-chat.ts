import { onlineManager } from "@tanstack/react-query";

import { refreshExtendedLists } from "@/api/cached-lists";
import { QOI } from "@/api/paged-queries";
import { QO } from "@/api/queries";
import type { ChatThread } from "@/api/records";

import { isGenerating } from "../store/chat-store";
import { treeFromThread } from "../tree/saved-thread";
import type { ChatSession } from "./chat-session";

/** A prompt doesn't wait longer for new messages of other devices. */
const MAX_WAIT_MS = 3000;
/** After this time the user may have continued the chat on another device, so it is loaded again. */
const FRESH_MS = 60_000;

/** The server's copy of a chat, or undefined if it can't be loaded. Offline the request waits for a connection. */
export async function loadThread({ chatId, queryClient }: ChatSession): Promise<ChatThread | undefined> {
  const query = { ...QO.ChatHistoryById(chatId), staleTime: 0 };
  try {
    await queryClient.fetchQuery(query);
  } catch {
    return undefined;
  }
  // In the cache, unchanged messages stay the same objects, so that they aren't parsed again.
  return queryClient.getQueryData(query.queryKey)?.data.thread;
}

export function refreshChatList({ projectId, queryClient }: ChatSession): Promise<void> {
  const { queryKey } = projectId ? QOI.ProjectChats(projectId, "MY_THREADS") : QOI.ChatHistory;
  return refreshExtendedLists(queryClient, queryKey);
}

/**
 * Loads the server's copy of the chat and merges it. Returns whether that was possible. Before there is an answer, only
 * this shows that the server has a new chat: it may have accepted the first prompt and yet keep nothing.
 */
export async function refreshChat(chat: ChatSession): Promise<boolean> {
  const thread = await loadThread(chat);
  if (!thread || Object.keys(thread).length === 0) return false;
  const { isSaved, mergeSaved } = chat.chatStore.getState();
  mergeSaved(treeFromThread(thread));
  if (!isSaved) void refreshChatList(chat);
  return true;
}

function startRefresh(chat: ChatSession, load: () => Promise<boolean>): Promise<void> {
  const refresh = { startedAt: performance.now(), done: load().then(forgetFailure) };
  function forgetFailure(isLoaded: boolean) {
    if (!isLoaded && chat.refresh === refresh) chat.refresh = undefined;
  }
  chat.refresh = refresh;
  return refresh.done;
}

/**
 * Loads new messages from another tab or device. A prompt that doesn't follow them would hide them. This starts when
 * the user begins to type, so that sending seldom has to wait.
 */
export function refreshBeforePrompt(chat: ChatSession): void {
  const { messages } = chat.chatStore.getState();
  if (messages.length === 0 || isGenerating({ messages })) return;
  if (!chat.refresh || performance.now() - chat.refresh.startedAt > FRESH_MS)
    void startRefresh(chat, () => refreshChat(chat));
}

export async function awaitRefresh({ refresh }: ChatSession): Promise<void> {
  const timeout = new Promise((resolve) => setTimeout(resolve, MAX_WAIT_MS));
  if (onlineManager.isOnline()) await Promise.race([refresh?.done, timeout]);
}

/**
 * Loads the chat after a turn, so that the cache has the new messages too. The server may also have more of them than
 * the app: Android cuts the connections of an app in the background, while the server completes the answer.
 */
export async function refreshAfterTurn(chat: ChatSession): Promise<void> {
  const { chatId, queryClient } = chat;
  const query = { queryKey: QO.ChatHistoryById(chatId).queryKey, exact: true };
  await startRefresh(chat, async () => {
    // The response to an earlier request would lack the end of the answer.
    await queryClient.cancelQueries(query);
    return refreshChat(chat);
  });
  // The server may still change an answer that was stopped or cut off, so the chat is loaded again when it is opened.
  await queryClient.invalidateQueries({ ...query, refetchType: "none" });
}
