import type { QueryClient } from "@tanstack/react-query";

import { countMovedUp, startOf } from "../loaded-lists";
import { QOI } from "../paged-queries";
import { chatSearches, QO } from "../queries";
import type { ChatHistoryItem } from "../records";
import { refresh } from "./definition";
import { endDeletion } from "./deleted-chats";
import { alter, OptimisticChange } from "./optimistic-change";

/** What becomes of a chat in the lists; nothing when it goes. */
type ChatChange = (chat: ChatHistoryItem) => ChatHistoryItem | undefined;

const chatLists = () => [QOI.ChatHistory.queryKey, QO.PinnedChats.queryKey];

/** Takes the chat out of the lists, or changes every copy of it there. */
export function showChatChange(client: QueryClient, chatId: string, change: ChatChange): OptimisticChange {
  const changed = (chats: readonly ChatHistoryItem[]) =>
    chats.flatMap((chat) => (chat.id === chatId ? (change(chat) ?? []) : chat));
  return new OptimisticChange(client, [
    alter(QOI.ChatHistory.queryKey, (list) => {
      const pages = list.pages.map((page) => ({
        ...page,
        data: { ...page.data, history: changed(page.data.history) },
      }));
      const isShorter = pages.some(({ data }, index) => data.history.length < list.pages[index]!.data.history.length);
      return { ...list, pages: isShorter ? countMovedUp(pages, 1) : pages };
    }),
    alter(QO.PinnedChats.queryKey, (list) => ({
      ...list,
      data: { ...list.data, pinnedChatHistory: changed(list.data.pinnedChatHistory) },
    })),
    alter(QO.ChatFolders.queryKey, (list) => ({
      ...list,
      data: {
        ...list.data,
        tree: list.data.tree?.map((folder) => ({ ...folder, chats: folder.chats && changed(folder.chats) })),
      },
    })),
    alter(QO.ChatTitle(chatId).queryKey, (title) => change({ id: chatId, title, updatedAt: 0 })?.title ?? title),
  ]);
}

/** A pinned chat comes first. One that no loaded page holds shows when the list has been loaded again. */
export function showPinned(client: QueryClient, chatId: string, isPinned: boolean): OptimisticChange {
  const isChat = ({ id }: ChatHistoryItem) => id === chatId;
  const history = client.getQueryData(QOI.ChatHistory.queryKey)?.pages.flatMap(({ data }) => data.history) ?? [];
  const chat = history.find(isChat);
  return new OptimisticChange(client, [
    alter(QO.PinnedChats.queryKey, (list) => {
      const pinned = list.data.pinnedChatHistory;
      if (pinned.some(isChat) === isPinned) return list;
      const others = pinned.filter((other) => !isChat(other));
      return { ...list, data: { ...list.data, pinnedChatHistory: isPinned && chat ? [chat, ...others] : others } };
    }),
  ]);
}

/** After a refusal. The lists may have changed since, so they are loaded again as well. */
export function takeBackChatChange(client: QueryClient, change?: OptimisticChange): void {
  change?.takeBack();
  void refresh(client, ...chatLists(), QO.ChatFolders.queryKey);
}

/**
 * After the server has accepted: a list that was asked for before would undo the change, and of one that came in
 * meanwhile nobody knows whether it reckons with it.
 */
export async function keepChatChange(client: QueryClient, change: OptimisticChange): Promise<void> {
  const outdated = chatLists().filter(
    (queryKey) => client.isFetching({ queryKey, exact: true }) > 0 || change.wasOvertakenIn(queryKey),
  );
  await Promise.all(outdated.map((queryKey) => client.cancelQueries({ queryKey, exact: true })));
  change.keep();
  void refresh(client, ...outdated, chatSearches());
}

/**
 * After the server has deleted a chat. Its messages, which would stay on the device for days, go as soon as no screen
 * shows them.
 */
export function forgetDeletedChat(client: QueryClient, chatId: string): void {
  endDeletion([chatId]);
  const cache = client.getQueryCache();
  const entry = cache.find({ queryKey: QO.ChatHistoryById(chatId).queryKey, exact: true });
  if (!entry) return;
  if (entry.getObserversCount() === 0) return cache.remove(entry);
  const stop = cache.subscribe(({ query, type }) => {
    if (query !== entry || entry.getObserversCount() > 0) return;
    stop();
    if (type !== "removed") cache.remove(entry);
  });
}

/** Loads the history from its start again. The rest comes by scrolling: each refresh asks for all loaded pages. */
export async function startHistoryAnew(client: QueryClient): Promise<void> {
  const { queryKey } = QOI.ChatHistory;
  const { pages = [] } = client.getQueryData(queryKey) ?? {};
  for (const { id, title } of pages.slice(1).flatMap(({ data }) => data.history)) {
    const entry = QO.ChatTitle(id).queryKey;
    if (client.getQueryState(entry)) client.setQueryData(entry, title);
  }
  client.setQueryData(queryKey, startOf);
  await client.refetchQueries({ queryKey, exact: true });
}

/** For when no screen shows more of the history than its start. Tells whether there was more. */
export function forgetOlderChats(client: QueryClient): boolean {
  const isLong = (client.getQueryData(QOI.ChatHistory.queryKey)?.pages.length ?? 0) > 1;
  if (isLong) void startHistoryAnew(client);
  return isLong;
}
