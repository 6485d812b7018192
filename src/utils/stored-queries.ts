import { dehydrateQuery, hydrate, type DehydratedState, type Query, type QueryClient } from "@tanstack/react-query";

import { APP_VERSION_WITH_BUILD } from "@/platform/settings";

import { keepValue, queryStorage, wipe } from "./storage";

type StoredQuery = DehydratedState["queries"][number] & { version: string };

/** How long a query's data are kept, in memory and on the device. */
export const QUERY_KEPT_MS = 7 * 24 * 60 * 60 * 1000;

/** Browsers give an app room for five million letters, which unsent texts need too. */
const MOST_LETTERS = 2_000_000;
const WRITE_DELAY_MS = 1000;

/** The length of each stored text by its key. */
const lengths = new Map<string, number>();

/** Browsers take no backslash in a key. */
const keyOf = ({ queryHash }: { queryHash: string }) => queryHash.replaceAll("\\", "/");

/** Fills the cache with what the last runs have stored. */
export function restoreQueries(client: QueryClient): void {
  for (const key of queryStorage.getAllKeys()) {
    const text = queryStorage.getString(key) ?? "";
    if (restore(client, text)) lengths.set(key, text.length);
    else queryStorage.remove(key);
  }
}

/** False when the text is too old or can't be read. */
function restore(client: QueryClient, text: string): boolean {
  try {
    const query = JSON.parse(text) as StoredQuery;
    // A clock that was ahead has left times that still lie in the future.
    const age = Math.abs(Date.now() - query.state.dataUpdatedAt);
    const isKept = query.version === APP_VERSION_WITH_BUILD && age < QUERY_KEPT_MS;
    if (isKept) hydrate(client, { queries: [query] });
    return isKept;
  } catch {
    return false;
  }
}

/** Stores each query that changes, as long as there is room. Returns the way to stop. */
export function storeQueries(client: QueryClient): () => void {
  const cache = client.getQueryCache();
  const changed = new Set<Query>();
  let timer: ReturnType<typeof setTimeout> | undefined;

  function write() {
    timer = undefined;
    const texts = new Map<string, string>();
    for (const query of changed) {
      // One that has left the cache may still be watched, and change.
      if (cache.get(query.queryHash) !== query || query.state.data === undefined) continue;
      const key = keyOf(query);
      const text = textOf(query);
      texts.set(key, text);
      lengths.set(key, text.length);
    }
    changed.clear();
    for (const key of keysWithoutRoom(cache.getAll())) {
      forget(key);
      texts.delete(key);
    }
    for (const [key, text] of texts) keepValue(queryStorage, key, text);
  }

  const stopWatching = cache.subscribe((event) => {
    if (event.type === "removed") forget(keyOf(event.query));
    if (event.type !== "updated" || event.action.type !== "success") return;
    changed.add(event.query);
    timer ??= setTimeout(write, WRITE_DELAY_MS);
  });
  return () => {
    stopWatching();
    clearTimeout(timer);
  };
}

/** For a sign-out, and when something stored can't be drawn. */
export function forgetStoredQueries(): void {
  lengths.clear();
  wipe(queryStorage);
}

function forget(key: string): void {
  if (lengths.delete(key)) queryStorage.remove(key);
}

/** Much may happen until the next start: it shows what is stored, and asks for it again. */
function textOf(query: Query): string {
  const { state, ...rest } = dehydrateQuery(query);
  const settled = { status: "success", error: null, fetchFailureReason: null, isInvalidated: true } as const;
  const stored: StoredQuery = { ...rest, state: { ...state, ...settled }, version: APP_VERSION_WITH_BUILD };
  return JSON.stringify(stored);
}

/** What is in use has room before the rest, and the newer before the older. */
function keysWithoutRoom(queries: Query[]): string[] {
  let room = MOST_LETTERS;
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
