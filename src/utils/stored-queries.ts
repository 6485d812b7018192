import { dehydrateQuery, hydrate, type DehydratedState, type Query, type QueryClient } from "@tanstack/react-query";

import { watchAppInFront } from "@/platform/device/app-in-front";
import { APP_VERSION_WITH_BUILD } from "@/platform/settings";

import { tryToStore, queryStorage, wipe } from "./storage";

type StoredQuery = DehydratedState["queries"][number] & { version: string };

/** How long a response is kept, in memory and on the device. */
export const QUERY_MAX_AGE_MS = 7 * 24 * 60 * 60 * 1000;

/** Browsers let an app store five million characters, and drafts need some of them. */
const MAX_CHARACTERS = 2_000_000;
const WRITE_DELAY_MS = 1000;

/** The length of each stored query by its key. */
const lengths = new Map<string, number>();

/** The browser's storage allows no backslash in a key. */
const keyOf = ({ queryHash }: { queryHash: string }) => queryHash.replaceAll("\\", "/");

/** Fills the cache with the stored queries. */
export function restoreQueries(client: QueryClient): void {
  for (const key of queryStorage.getAllKeys()) {
    const text = queryStorage.getString(key) ?? "";
    if (restore(client, text)) lengths.set(key, text.length);
    else queryStorage.remove(key);
  }
}

/** False when the query is too old or can't be read. */
function restore(client: QueryClient, text: string): boolean {
  try {
    const query = JSON.parse(text) as StoredQuery;
    // The time lies in the future when the device's clock was ahead.
    const age = Math.abs(Date.now() - query.state.dataUpdatedAt);
    const isUsable = query.version === APP_VERSION_WITH_BUILD && age < QUERY_MAX_AGE_MS;
    if (isUsable) hydrate(client, { queries: [query] });
    return isUsable;
  } catch {
    return false;
  }
}

/** Stores each query that changes, as long as there is room. Returns a function that stops this. */
export function storeQueries(client: QueryClient): () => void {
  const cache = client.getQueryCache();
  const changed = new Set<Query>();
  let timer: ReturnType<typeof setTimeout> | undefined;

  function write() {
    clearTimeout(timer);
    timer = undefined;
    const texts = new Map<string, string>();
    for (const query of changed) {
      // A view may still use a query that was removed from the cache. Storing it would bring it back.
      if (cache.get(query.queryHash) !== query || query.state.data === undefined) continue;
      const key = keyOf(query);
      const text = serialize(query);
      texts.set(key, text);
      lengths.set(key, text.length);
    }
    changed.clear();
    for (const key of keysWithoutRoom(cache.getAll())) {
      forget(key);
      texts.delete(key);
    }
    for (const [key, text] of texts) tryToStore(queryStorage, key, text);
  }

  const stopWatching = cache.subscribe((event) => {
    if (event.type === "removed") forget(keyOf(event.query));
    if (event.type !== "updated" || event.action.type !== "success") return;
    changed.add(event.query);
    timer ??= setTimeout(write, WRITE_DELAY_MS);
  });
  // The app may be ended there. Drafts and unsaved prompts, which are stored at once, would be newer than their chats.
  const stopLeaving = watchAppInFront((isInFront) => {
    if (!isInFront) write();
  });
  return () => {
    stopWatching();
    stopLeaving();
    clearTimeout(timer);
  };
}

/** For a sign-out, and when a screen failed to draw, perhaps because of stored data. */
export function forgetStoredQueries(): void {
  lengths.clear();
  wipe(queryStorage);
}

function forget(key: string): void {
  if (lengths.delete(key)) queryStorage.remove(key);
}

/** Stores the query as successful but outdated, so that the next start shows its data and loads it again. */
function serialize(query: Query): string {
  const { state, ...rest } = dehydrateQuery(query);
  const settled = { status: "success", error: null, fetchFailureReason: null, isInvalidated: true } as const;
  const stored: StoredQuery = { ...rest, state: { ...state, ...settled }, version: APP_VERSION_WITH_BUILD };
  return JSON.stringify(stored);
}

/** The queries to leave out when the limit is reached: first those that no view uses, the oldest first. */
function keysWithoutRoom(queries: Query[]): string[] {
  let room = MAX_CHARACTERS;
  return queries
    .sort(
      (one, other) =>
        Number(other.isActive()) - Number(one.isActive()) || other.state.dataUpdatedAt - one.state.dataUpdatedAt,
    )
    .map(keyOf)
    .filter((key) => {
      const length = lengths.get(key) ?? 0;
      if (length > room) return true;
      room -= length;
      return false;
    });
}
