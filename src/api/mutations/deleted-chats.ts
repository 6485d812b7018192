import type { Query, QueryClient } from "@tanstack/react-query";
import * as v from "valibot";

import { ownValue } from "@/utils/own-value";
import { accountStore, resetOnSignOut, untilSignOut } from "@/utils/stores";

import { unansweredPrompts } from "../chats/unanswered-prompts";
import { hasStatus } from "../errors";
import { addShift } from "../cached-lists";
import { deleteV1UserHistoryChatId, getV1UserHistoryChatId } from "../operations";
import { isChatList, QO } from "../queries";
import type { ChatHistoryItem, ChatThread, HistoryMessage } from "../records";
import { isGone } from "./define-mutation";

const DeletionSchema = v.object({
  /** The ids of prompts without an answer. One that arrives after the deletion makes the server store the chat again. */
  sent: v.array(v.string()),
  /** Until the server confirms the deletion: the latest change that the user could see, by the server's clock. */
  seenUntil: v.optional(v.number()),
});
type Deletion = v.InferOutput<typeof DeletionSchema>;

/**
 * The deleted chats that the server may still have: because the app may end before the request is sent, or because a
 * prompt may arrive after it.
 */
const useDeletedChats = accountStore<{ deletions: Record<string, Deletion | undefined> }>()(() => ({ deletions: {} }), {
  name: "deleted-chats",
  isUnsent: true,
  kept: { deletions: v.record(v.string(), v.optional(DeletionSchema)) },
});

/** The chats with a running request to delete them. */
const inProgress = new Set<string>();
resetOnSignOut(() => inProgress.clear());

const findDeletion = (chatId: string) => ownValue(useDeletedChats.getState().deletions, chatId);

const setDeletions = (chatIds: readonly string[], deletionOf: (chatId: string) => Deletion | undefined) =>
  useDeletedChats.setState(({ deletions }) => ({
    deletions: { ...deletions, ...Object.fromEntries(chatIds.map((id) => [id, deletionOf(id)])) },
  }));

export function beginDeletion(client: QueryClient, chatIds: readonly string[]): void {
  for (const id of chatIds) inProgress.add(id);
  const listed = client.getQueriesData({ predicate: isChatList }).flatMap(([, list]) => itemsIn(list));
  setDeletions(chatIds, (id) => {
    const changes = listed.filter((item) => item.id === id).map(({ updatedAt }) => updatedAt);
    const prompts = promptsIn(client.getQueryData(QO.ChatHistoryById(id).queryKey)?.data.thread);
    const seenUntil = Math.max(0, ...[...changes, ...prompts.map(timeOf)].filter(Boolean));
    return { sent: unansweredPrompts(id), seenUntil };
  });
}

/** Call it when the server has deleted the chats, or doesn't have them. */
export function markDeleted(client: QueryClient, chatIds: readonly string[]): void {
  for (const id of chatIds) {
    inProgress.delete(id);
    removeThread(client, id);
  }
  setDeletions(chatIds, (id) => {
    const sent = findDeletion(id)?.sent ?? unansweredPrompts(id);
    return sent.length > 0 ? { sent } : undefined;
  });
}

/** Removes a chat's messages from the cache as soon as no screen shows them. They would stay on the device for days. */
function removeThread(client: QueryClient, chatId: string): void {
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

export function cancelDeletion(chatIds: readonly string[]): void {
  for (const id of chatIds) inProgress.delete(id);
  setDeletions(chatIds, () => undefined);
}

const timeOf = ({ timestamp }: HistoryMessage) => new Date(timestamp).getTime();
const promptsIn = (thread: ChatThread = {}) => Object.values(thread).filter(({ role }) => role === "user");

/**
 * Whether a chat may be deleted again: nobody has continued it since the user deleted it. A prompt that was on its way
 * doesn't count.
 */
export async function isUnchanged(chatId: string): Promise<boolean> {
  const { sent = [], seenUntil = -Infinity } = findDeletion(chatId) ?? {};
  try {
    const { data } = await getV1UserHistoryChatId({ path: { chatId }, throwOnError: true });
    return promptsIn(data.data.thread).every((prompt) => sent.includes(prompt.id) || timeOf(prompt) <= seenUntil);
  } catch (failure) {
    if (isGone(failure)) return true;
    throw failure;
  }
}

/**
 * Removes deleted chats from each list that still contains them, before a screen shows it, and deletes them again. A
 * chat that was continued since shows again.
 */
export function watchForDeletedChats(client: QueryClient): void {
  const cache = client.getQueryCache();
  for (const query of cache.getAll()) hideDeletedChats(client, query);
  cache.subscribe((event) => {
    if (event.type !== "updated" || event.action.type !== "success" || event.action.manual) return;
    if (!isChatList(event.query)) return;
    const hidden = hideDeletedChats(client, event.query);
    for (const [id, deletion] of Object.entries(useDeletedChats.getState().deletions)) {
      const isPending = deletion?.seenUntil !== undefined;
      if ((isPending || hidden.has(id)) && !inProgress.has(id)) void deleteAgain(client, id);
    }
  });
}

/** Removes deleted chats from one list and returns their ids. */
function hideDeletedChats(client: QueryClient, query: Query): Set<string> {
  const { data, dataUpdatedAt: updatedAt, isInvalidated } = query.state;
  const listed = isChatList(query) ? itemsIn(data).map(({ id }) => id) : [];
  const hidden = new Set(listed.filter((id) => findDeletion(id) !== undefined));
  if (hidden.size === 0) return hidden;
  const others = without(data, hidden);
  client.setQueryData(query.queryKey, isPaged(others) ? shiftPages(others, hidden.size) : others, { updatedAt });
  if (isInvalidated) query.invalidate();
  return hidden;
}

const isPaged = (data: unknown): data is { pages: object[] } => "pages" in Object(data);
const shiftPages = ({ pages, ...list }: { pages: object[] }, by: number) => ({ ...list, pages: addShift(pages, by) });

/** The items of every array in the data, however deeply nested. */
function itemsIn(data: unknown): ChatHistoryItem[] {
  if (Array.isArray(data)) return data.flatMap((item) => [Object(item), ...itemsIn(item)]);
  return Object(data) === data ? Object.values(data as object).flatMap(itemsIn) : [];
}

/** Removes items from every array in the data, however deeply nested. */
function without(data: unknown, ids: ReadonlySet<string>): unknown {
  if (Array.isArray(data)) {
    return data.filter((item) => !ids.has(Object(item).id)).map((item) => without(item, ids));
  }
  if (Object(data) !== data) return data;
  return Object.fromEntries(Object.entries(data as object).map(([key, value]) => [key, without(value, ids)]));
}

/** If a request fails, the next loaded list starts this again. */
async function deleteAgain(client: QueryClient, chatId: string): Promise<void> {
  inProgress.add(chatId);
  try {
    if (await untilSignOut(isUnchanged(chatId))) {
      await untilSignOut(deleteV1UserHistoryChatId({ path: { chatId }, throwOnError: true }));
      markDeleted(client, [chatId]);
    } else cancelDeletion([chatId]);
  } catch (failure) {
    inProgress.delete(chatId);
    if (isGone(failure)) markDeleted(client, [chatId]);
    if (hasStatus(failure, 403)) cancelDeletion([chatId]);
  }
  // The chat is alive, or lists that were requested before the deletion would now show it.
  if (!findDeletion(chatId)) await client.invalidateQueries({ predicate: isChatList });
}

/** Sends the deletions that wait for other changes now: a log-out may leave them no time. */
export function sendWaitingDeletions(client: QueryClient): void {
  for (const chatId of inProgress) void deleteAgain(client, chatId);
}
