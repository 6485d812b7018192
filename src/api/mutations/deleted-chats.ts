import type { Query, QueryClient } from "@tanstack/react-query";
import * as v from "valibot";

import { accountStore, resetOnSignOut, untilSignOut } from "@/utils/stores";
import { QUERY_MAX_AGE_MS } from "@/utils/stored-queries";

import { ServiceError } from "../errors";
import { addShift } from "../cached-lists";
import { deleteV1UserHistoryChatId } from "../operations";
import { isChatList } from "../queries";

/**
 * The chats that the user has deleted, with the time when the server confirmed it, or 0 before that. They are
 * remembered because the app may end before the request is sent, and because a prompt that arrives after the deletion
 * makes the server store the chat again.
 */
const useDeletedChats = accountStore<{ deletedAt: Record<string, number> }>()(() => ({ deletedAt: {} }), {
  name: "deleted-chats",
  isUnsent: true,
  kept: { deletedAt: v.record(v.string(), v.number()) },
});

/** The chats with a running request to delete them. */
const inProgress = new Set<string>();
resetOnSignOut(() => inProgress.clear());

function setDeletedAt(chatIds: readonly string[], time: number): void {
  const { deletedAt } = useDeletedChats.getState();
  // Stored lists are never older than this, so none can contain a chat that was deleted before.
  const oldest = Date.now() - QUERY_MAX_AGE_MS;
  const recent = Object.entries(deletedAt).filter(([, deleted]) => deleted === 0 || deleted > oldest);
  useDeletedChats.setState({
    deletedAt: { ...Object.fromEntries(recent), ...Object.fromEntries(chatIds.map((id) => [id, time])) },
  });
}

export function beginDeletion(chatIds: readonly string[]): void {
  for (const id of chatIds) inProgress.add(id);
  setDeletedAt(chatIds, 0);
}

/** Call it when the server has deleted the chats, or doesn't have them. */
export function markDeleted(chatIds: readonly string[]): void {
  for (const id of chatIds) inProgress.delete(id);
  setDeletedAt(chatIds, Date.now());
}

export function cancelDeletion(chatIds: readonly string[]): void {
  for (const id of chatIds) inProgress.delete(id);
  useDeletedChats.setState(({ deletedAt }) => ({
    deletedAt: Object.fromEntries(Object.entries(deletedAt).filter(([id]) => !chatIds.includes(id))),
  }));
}

/** Removes deleted chats from each list that still contains them, before a screen shows it, and deletes them again. */
export function watchForDeletedChats(client: QueryClient): void {
  const cache = client.getQueryCache();
  for (const query of cache.getAll()) hideDeletedChats(client, query);
  cache.subscribe((event) => {
    if (event.type !== "updated" || event.action.type !== "success" || event.action.manual) return;
    if (!isChatList(event.query)) return;
    const hidden = hideDeletedChats(client, event.query);
    for (const [id, deleted] of Object.entries(useDeletedChats.getState().deletedAt)) {
      if ((deleted === 0 || hidden.has(id)) && !inProgress.has(id)) void deleteAgain(client, id);
    }
  });
}

/** Removes deleted chats from one list and returns their ids. */
function hideDeletedChats(client: QueryClient, query: Query): Set<string> {
  const hidden = new Set<string>();
  const { data, dataUpdatedAt: updatedAt, isInvalidated } = query.state;
  if (!isChatList(query) || data === undefined) return hidden;
  const { deletedAt } = useDeletedChats.getState();
  const others = without(data, (id) => Object.hasOwn(deletedAt, id) && Boolean(hidden.add(id)));
  if (hidden.size === 0) return hidden;
  client.setQueryData(query.queryKey, isPaged(others) ? shiftPages(others, hidden.size) : others, { updatedAt });
  if (isInvalidated) query.invalidate();
  return hidden;
}

const isPaged = (data: unknown): data is { pages: object[] } => "pages" in Object(data);
const shiftPages = ({ pages, ...list }: { pages: object[] }, by: number) => ({ ...list, pages: addShift(pages, by) });

/** Removes items from every array in the data, however deeply nested. */
function without(data: unknown, isRemoved: (id: string) => boolean): unknown {
  if (Array.isArray(data)) {
    return data.filter((item) => !isRemoved(String(Object(item).id))).map((item) => without(item, isRemoved));
  }
  if (Object(data) !== data) return data;
  return Object.fromEntries(Object.entries(data as object).map(([key, value]) => [key, without(value, isRemoved)]));
}

/** If this request fails, the next loaded list starts it again. */
async function deleteAgain(client: QueryClient, chatId: string): Promise<void> {
  inProgress.add(chatId);
  try {
    await untilSignOut(deleteV1UserHistoryChatId({ path: { chatId }, throwOnError: true }));
    markDeleted([chatId]);
  } catch (failure) {
    inProgress.delete(chatId);
    const status = failure instanceof ServiceError && failure.status;
    if (status === 404) markDeleted([chatId]);
    if (status !== 403) return;
    cancelDeletion([chatId]);
    await client.invalidateQueries({ predicate: isChatList });
  }
}
