import type { QueryClient } from "@tanstack/react-query";

import { addShift, onlyFirstPage, shiftOf } from "../cached-lists";
import { QOI } from "../paged-queries";
import { chatSearches, QO } from "../queries";
import type { ChatFolder, ChatHistoryItem } from "../records";
import { reload } from "./define-mutation";
import { cacheUpdate, OptimisticChange } from "./optimistic-change";

/** Returns the changed chat, or undefined to remove it. */
type ChatChange = (chat: ChatHistoryItem) => ChatHistoryItem | undefined;

const chatLists = () => [QOI.ChatHistory.queryKey, QO.PinnedChats.queryKey];

/** The chats of all cached lists. */
const listedChats = (client: QueryClient): ChatHistoryItem[] => [
  ...(client.getQueryData(QOI.ChatHistory.queryKey)?.pages ?? []).flatMap(({ data }) => data.history),
  ...(client.getQueryData(QO.PinnedChats.queryKey)?.data.pinnedChatHistory ?? []),
  ...(client.getQueryData(QO.ChatFolders.queryKey)?.data.tree ?? []).flatMap(({ chats = [] }) => chats),
];

/** Changes or removes a chat in all cached lists. */
export function showChatChange(client: QueryClient, chatId: string, change: ChatChange): OptimisticChange {
  const changed = (chats: readonly ChatHistoryItem[]) =>
    chats.flatMap((chat) => (chat.id === chatId ? (change(chat) ?? []) : chat));
  return new OptimisticChange(client, [
    cacheUpdate(QOI.ChatHistory.queryKey, (list) => {
      const pages = list.pages.map((page) => ({
        ...page,
        data: { ...page.data, history: changed(page.data.history) },
      }));
      const isShorter = pages.some(({ data }, index) => data.history.length < list.pages[index]!.data.history.length);
      return { ...list, pages: isShorter ? addShift(pages, 1) : pages };
    }),
    cacheUpdate(QO.PinnedChats.queryKey, (list) => ({
      ...list,
      data: { ...list.data, pinnedChatHistory: changed(list.data.pinnedChatHistory) },
    })),
    cacheUpdate(QO.ChatFolders.queryKey, (list) => ({
      ...list,
      data: {
        ...list.data,
        tree: list.data.tree?.map((folder) => ({ ...folder, chats: folder.chats && changed(folder.chats) })),
      },
    })),
    cacheUpdate(QO.ChatTitle(chatId).queryKey, (title) => change({ id: chatId, title, updatedAt: 0 })?.title ?? title),
  ]);
}

/**
 * Puts a chat at the top of the pinned ones, or removes it there. If no loaded list has it, it shows after a reload.
 */
export function showPinned(client: QueryClient, chatId: string, isPinned: boolean): OptimisticChange {
  const isChat = ({ id }: ChatHistoryItem) => id === chatId;
  const chat = listedChats(client).find(isChat);
  return new OptimisticChange(client, [
    cacheUpdate(QO.PinnedChats.queryKey, (list) => {
      const pinned = list.data.pinnedChatHistory;
      if (pinned.some(isChat) === isPinned) return list;
      const others = pinned.filter((other) => !isChat(other));
      return { ...list, data: { ...list.data, pinnedChatHistory: isPinned && chat ? [chat, ...others] : others } };
    }),
  ]);
}

/** Changes the folders. */
export const showFolderChange = (client: QueryClient, change: (folders: readonly ChatFolder[]) => ChatFolder[]) =>
  new OptimisticChange(client, [
    cacheUpdate(QO.ChatFolders.queryKey, ({ data, ...list }) => ({
      ...list,
      data: { ...data, tree: data.tree && change(data.tree) },
    })),
  ]);

/** Moves a chat into a folder, or out of all of them. */
export function showMove(client: QueryClient, { chatId, to }: { chatId: string; to?: string }): OptimisticChange {
  const isMoved = ({ id }: ChatHistoryItem) => id === chatId;
  const listed = listedChats(client).find(isMoved);
  return showFolderChange(client, (folders) => {
    const moved = folders.flatMap(({ chats = [] }) => chats).find(isMoved) ?? listed;
    return folders.map((folder) => {
      const others = (folder.chats ?? []).filter((chat) => !isMoved(chat));
      return { ...folder, chats: moved && folder.id === to ? [moved, ...others] : others };
    });
  });
}

/** When the server has refused a change. Reloads the lists too, because they may have changed meanwhile. */
export function rollBackChatChange(client: QueryClient, change?: OptimisticChange): void {
  change?.rollBack();
  void reload(client, ...chatLists(), QO.ChatFolders.queryKey);
}

/**
 * When the server has accepted a change. Reloads lists that were requested before that: their response may not contain
 * the change yet.
 */
export async function commitChatChange(client: QueryClient, change: OptimisticChange): Promise<void> {
  const outdated = chatLists().filter(
    (queryKey) => client.isFetching({ queryKey }) > 0 || change.wasReloaded(queryKey),
  );
  await Promise.all(outdated.map((queryKey) => client.cancelQueries({ queryKey })));
  change.commit();
  void reload(client, ...outdated, chatSearches());
}

/** Drops all pages of the chat history but the first. The others load again when the user scrolls. */
function dropOlderChats(client: QueryClient): void {
  const { queryKey } = QOI.ChatHistory;
  const { pages = [] } = client.getQueryData(queryKey) ?? {};
  for (const { id, title } of pages.slice(1).flatMap(({ data }) => data.history)) {
    const entry = QO.ChatTitle(id).queryKey;
    if (client.getQueryState(entry)) client.setQueryData(entry, title);
  }
  client.setQueryData(queryKey, onlyFirstPage, { updatedAt: client.getQueryState(queryKey)?.dataUpdatedAt });
}

/** Loads the first page of the chat history again, and drops the others. */
export async function reloadChatHistory(client: QueryClient): Promise<void> {
  dropOlderChats(client);
  await client.refetchQueries({ queryKey: QOI.ChatHistory.queryKey, exact: true });
}

/**
 * Drops all pages of the history but the first, when no screen shows them any more. Returns whether there were others.
 */
export function trimChatHistory(client: QueryClient): boolean {
  const { queryKey } = QOI.ChatHistory;
  const { pages = [] } = client.getQueryData(queryKey) ?? {};
  if (pages.length <= 1) return false;
  // If chats were added or deleted since, the next page no longer begins where the first ends. A running request would
  // bring the dropped pages back; loading the list again cancels it.
  const needsReload = pages.some((page) => shiftOf(page) !== 0) || client.isFetching({ queryKey, exact: true }) > 0;
  if (needsReload) void reloadChatHistory(client);
  else dropOlderChats(client);
  return true;
}
