import type { Query, QueryClient } from "@tanstack/react-query";
import * as v from "valibot";

import { accountStore, resetOnSignOut, untilSignOut } from "@/utils/stores";
import { QUERY_MAX_AGE_MS } from "@/utils/stored-queries";

import { ServiceError } from "../errors";
import { countMovedUp } from "../loaded-lists";
import { deleteV1UserHistoryChatId } from "../operations";
import { isChatList } from "../queries";

/**
 * The chats that the user has deleted, with the time when the server agreed, or 0 until then. The app may end before
 * the request has gone out, and a prompt that was still on its way makes the server store a deleted chat again.
 */
const useDeletedChats = accountStore<{ agreedAt: Record<string, number> }>()(() => ({ agreedAt: {} }), {
  name: "deleted-chats",
  isUnsent: true,
  kept: { agreedAt: v.record(v.string(), v.number()) },
});

/** Those whose deletion has begun since the app was started, and has not ended yet. */
const onTheirWay = new Set<string>();
resetOnSignOut(() => onTheirWay.clear());

function note(chatIds: readonly string[], time: number): void {
  const { agreedAt } = useDeletedChats.getState();
  // No list on the device is older, so none names the others any more.
  const oldest = Date.now() - QUERY_MAX_AGE_MS;
  const recent = Object.entries(agreedAt).filter(([, agreed]) => agreed === 0 || agreed > oldest);
  useDeletedChats.setState({
    agreedAt: { ...Object.fromEntries(recent), ...Object.fromEntries(chatIds.map((id) => [id, time])) },
  });
}

export function beginDeletion(chatIds: readonly string[]): void {
  for (const id of chatIds) onTheirWay.add(id);
  note(chatIds, 0);
}

/** The server has deleted the chats, or doesn't know them. */
export function endDeletion(chatIds: readonly string[]): void {
  for (const id of chatIds) onTheirWay.delete(id);
  note(chatIds, Date.now());
}

export function cancelDeletion(chatIds: readonly string[]): void {
  for (const id of chatIds) onTheirWay.delete(id);
  useDeletedChats.setState(({ agreedAt }) => ({
    agreedAt: Object.fromEntries(Object.entries(agreedAt).filter(([id]) => !chatIds.includes(id))),
  }));
}

/** Takes deleted chats out of each list that still names them, before it shows, and deletes them again. */
export function keepDeletedChatsAway(client: QueryClient): void {
  const cache = client.getQueryCache();
  for (const query of cache.getAll()) hideDeletedChats(client, query);
  cache.subscribe((event) => {
    if (event.type !== "updated" || event.action.type !== "success" || event.action.manual) return;
    if (!isChatList(event.query)) return;
    const named = hideDeletedChats(client, event.query);
    for (const [id, agreed] of Object.entries(useDeletedChats.getState().agreedAt)) {
      if ((agreed === 0 || named.has(id)) && !onTheirWay.has(id)) void deleteAgain(client, id);
    }
  });
}

/** Gives the ids of those that the list named. */
function hideDeletedChats(client: QueryClient, query: Query): Set<string> {
  const named = new Set<string>();
  const { data, dataUpdatedAt: updatedAt, isInvalidated } = query.state;
  if (!isChatList(query) || data === undefined) return named;
  const { agreedAt } = useDeletedChats.getState();
  const others = without(data, (id) => Object.hasOwn(agreedAt, id) && Boolean(named.add(id)));
  if (named.size === 0) return named;
  client.setQueryData(query.queryKey, isPaged(others) ? moveUp(others, named.size) : others, { updatedAt });
  if (isInvalidated) query.invalidate();
  return named;
}

const isPaged = (data: unknown): data is { pages: object[] } => "pages" in Object(data);
const moveUp = ({ pages, ...list }: { pages: object[] }, by: number) => ({ ...list, pages: countMovedUp(pages, by) });

/** Leaves items out of every list in the data, however deep it lies. */
function without(data: unknown, isOut: (id: string) => boolean): unknown {
  if (Array.isArray(data)) {
    return data.filter((item) => !isOut(String(Object(item).id))).map((item) => without(item, isOut));
  }
  if (Object(data) !== data) return data;
  return Object.fromEntries(Object.entries(data as object).map(([key, value]) => [key, without(value, isOut)]));
}

/** Nobody waits for this one: a request that gets lost is made up for at the next list. */
async function deleteAgain(client: QueryClient, chatId: string): Promise<void> {
  onTheirWay.add(chatId);
  try {
    await untilSignOut(deleteV1UserHistoryChatId({ path: { chatId }, throwOnError: true }));
    endDeletion([chatId]);
  } catch (failure) {
    onTheirWay.delete(chatId);
    const status = failure instanceof ServiceError && failure.status;
    if (status === 404) endDeletion([chatId]);
    if (status !== 403) return;
    cancelDeletion([chatId]);
    await client.invalidateQueries({ predicate: isChatList });
  }
}
