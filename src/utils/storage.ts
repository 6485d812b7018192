import type { PersistedClient, Persister } from "@tanstack/react-query-persist-client";
import { createMMKV, type MMKV } from "react-native-mmkv";

/** What outlives every account: settings of the device and the chosen interface language. */
export const preferences = createMMKV({ id: "preferences" });

/** What belongs to whoever is signed in. */
export const accountStorage = createMMKV({ id: "account" });

/** What the signed-in user has on this device alone, such as drafts. */
export const unsentStorage = createMMKV({ id: "unsent" });

/** On a full device only the copy is lost: what called for it, such as typing, goes on. */
export function keepValue(storage: MMKV, key: string, value: string): void {
  try {
    storage.set(key, value);
  } catch (error) {
    console.warn("A value could not be stored", key, error);
  }
}

/** The part of a storage's file that stays when it is cleared has at most this size. */
const FIRST_PAGE = 16_384;

/** Empties a storage and its file, where removed values stay readable until others are written over them. */
export function wipe(storage: MMKV): void {
  storage.clearAll();
  keepValue(storage, "filler", " ".repeat(FIRST_PAGE));
  storage.clearAll();
}

/** The stored copy of the server-state cache. */
export const queryCache = createMMKV({ id: "query-cache" });

const CACHE_KEY = "client";
const WRITE_DELAY_MS = 1000;

export const queryPersister = createQueryPersister(queryCache);

/** Writes at most once a second: the cache reports each of its changes, and each record is the whole cache. */
export function createQueryPersister(store: typeof queryCache): Persister {
  let unwritten: PersistedClient | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function write() {
    timer = undefined;
    if (!unwritten) return;
    try {
      store.set(CACHE_KEY, JSON.stringify(withoutFailures(unwritten)));
    } catch (error) {
      // A browser has room for some 5 MB. The copy written last stays.
      console.warn("The server-state cache could not be stored", error);
    }
    unwritten = undefined;
  }

  return {
    persistClient(client) {
      unwritten = client;
      timer ??= setTimeout(write, WRITE_DELAY_MS);
    },
    restoreClient() {
      const record = store.getString(CACHE_KEY);
      return record === undefined ? undefined : onlyReadable(JSON.parse(record) as PersistedClient);
    },
    removeClient() {
      clearTimeout(timer);
      timer = undefined;
      unwritten = undefined;
      store.remove(CACHE_KEY);
    },
  };
}

/** One entry that can't be read doesn't cost the others. */
function onlyReadable(client: PersistedClient): PersistedClient {
  const queries = client.clientState.queries
    .filter((query) => query?.queryKey && query.state?.data !== undefined)
    // Much may have happened after the last write: it is shown, and asked for again.
    .map((query) => ({ ...query, state: { ...query.state, isInvalidated: true } }));
  return { ...client, clientState: { ...client.clientState, queries } };
}

/** A query that failed after it held data comes back as holding its last data. */
function withoutFailures(client: PersistedClient): PersistedClient {
  const queries = client.clientState.queries.map((query) =>
    query.state.status === "error"
      ? { ...query, state: { ...query.state, status: "success" as const, error: null, fetchFailureReason: null } }
      : query,
  );
  return { ...client, clientState: { ...client.clientState, queries } };
}
