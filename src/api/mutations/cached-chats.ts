import type { QueryClient } from "@tanstack/react-query";

import { QOI } from "../paged-queries";
import { QO } from "../queries";
import type { ChatHistoryItem } from "../records";
import { refresh } from "./definition";
import { OptimisticChange } from "./optimistic-change";

/** What becomes of a chat in the lists; nothing when it goes. */
export type ChatChange = (chat: ChatHistoryItem) => ChatHistoryItem | undefined;

const chatLists = () => [QOI.ChatHistory.queryKey, QO.PinnedChats.queryKey];

/** Takes the chat out of the lists or changes it there before the service has. */
export const showChatChange = (client: QueryClient, chatId: string, change: ChatChange) =>
  new OptimisticChange(client, chatLists(), () => changeCachedChat(client, chatId, change));

export const showPinned = (client: QueryClient, chatId: string, isPinned: boolean) =>
  new OptimisticChange(client, [QO.PinnedChats.queryKey], () => setCachedPinned(client, chatId, isPinned));

/**
 * After a refusal. The lists may have changed since they were remembered, so they are loaded again as well; but not
 * under other changes, which the service doesn't know yet.
 */
export function takeBackChatChange(client: QueryClient, change: OptimisticChange | undefined): void {
  const refetchType = change?.takeBack() ? "none" : "active";
  for (const queryKey of chatLists()) void client.invalidateQueries({ queryKey, refetchType });
}

/** Changes every copy of a chat in the loaded lists. */
function changeCachedChat(client: QueryClient, chatId: string, change: ChatChange): void {
  const changed = (chats: ChatHistoryItem[]) =>
    chats.flatMap((chat) => (chat.id === chatId ? (change(chat) ?? []) : chat));
  client.setQueryData(
    QOI.ChatHistory.queryKey,
    (list) =>
      list && {
        ...list,
        pages: list.pages.map((page) => ({ ...page, data: { ...page.data, history: changed(page.data.history) } })),
      },
  );
  client.setQueryData(
    QO.PinnedChats.queryKey,
    (list) => list && { ...list, data: { ...list.data, pinnedChatHistory: changed(list.data.pinnedChatHistory) } },
  );
}

/** Makes a change stand that the service has accepted: a list that was asked for before would undo it. */
export async function keepCachedChat(client: QueryClient, chatId: string, change: ChatChange): Promise<void> {
  const outdated = chatLists().filter((queryKey) => client.isFetching({ queryKey, exact: true }) > 0);
  await Promise.all(outdated.map((queryKey) => client.cancelQueries({ queryKey, exact: true })));
  changeCachedChat(client, chatId, change);
  void refresh(client, ...outdated);
}

/** A pinned chat comes first. One that no loaded page holds shows when the list has been loaded again. */
function setCachedPinned(client: QueryClient, chatId: string, isPinned: boolean): void {
  const isChat = ({ id }: ChatHistoryItem) => id === chatId;
  client.setQueryData(QO.PinnedChats.queryKey, (list) => {
    if (!list || list.data.pinnedChatHistory.some(isChat) === isPinned) return undefined;
    const others = list.data.pinnedChatHistory.filter((chat) => !isChat(chat));
    const history = client.getQueryData(QOI.ChatHistory.queryKey)?.pages.flatMap(({ data }) => data.history) ?? [];
    const pinned = isPinned ? history.filter(isChat).slice(0, 1) : [];
    return { ...list, data: { ...list.data, pinnedChatHistory: [...pinned, ...others] } };
  });
}

/** Drops a deleted chat's messages, which would stay on the device for days, as soon as no screen shows them. */
export function forgetMessages(client: QueryClient, chatId: string): void {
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
