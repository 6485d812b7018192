/*
 * Checks what a query persister writes to `queryCache` and what it gives back. The tests hand it a
 * client, run the fake timers so that the delayed write happens, and read the result with
 * `restoreClient`. Restored queries are expected to be marked as invalidated.
 */
import type { PersistedClient } from "@tanstack/react-query-persist-client";

import { createQueryPersister, queryCache } from "./storage";

/**
 * Holds a single query whose state the test chooses. The cast allows states as incomplete as `{
 * data: 1 }`.
 */
const client = (state: object) =>
  ({
    buster: "1",
    timestamp: 1,
    clientState: { mutations: [], queries: [{ queryKey: ["chats"], state }] },
  }) as unknown as PersistedClient;

beforeEach(() => jest.useFakeTimers());

test("a query that failed after it held data comes back with its last data", () => {
  const persister = createQueryPersister(queryCache);
  persister.persistClient(
    client({ data: [1], status: "error", error: {}, fetchFailureReason: {}, errorUpdateCount: 1 }),
  );
  jest.runAllTimers();
  // The failure itself has to be gone, but its count stays at 1.
  expect(persister.restoreClient()).toEqual(
    client({
      data: [1],
      status: "success",
      error: null,
      fetchFailureReason: null,
      errorUpdateCount: 1,
      isInvalidated: true,
    }),
  );
});

test("many changes are one write, of the newest", () => {
  const set = jest.spyOn(queryCache, "set");
  const persister = createQueryPersister(queryCache);
  // No timer runs between the three calls, so one write has to cover them.
  for (const data of [1, 2, 3]) persister.persistClient(client({ data }));
  jest.runAllTimers();
  expect(set).toHaveBeenCalledTimes(1);
  expect(persister.restoreClient()).toEqual(client({ data: 3, isInvalidated: true }));
});

test("a removed cache is not written again by a change from before", () => {
  const persister = createQueryPersister(queryCache);
  persister.persistClient(client({ data: "the last account's" }));
  // The write for the change above is still waiting here, and running the timers afterwards must
  // not bring the data back.
  persister.removeClient();
  jest.runAllTimers();
  expect(persister.restoreClient()).toBeUndefined();
});

test("a full store keeps the copy written last", () => {
  const warned = jest.spyOn(console, "warn").mockImplementation(() => {});
  const persister = createQueryPersister(queryCache);
  persister.persistClient(client({ data: 1 }));
  jest.runAllTimers();
  // Fails once, after 1 has been stored, so it hits the write of 2.
  jest.spyOn(queryCache, "set").mockImplementationOnce(() => {
    throw new Error("QuotaExceededError");
  });
  persister.persistClient(client({ data: 2 }));
  jest.runAllTimers();
  expect(warned).toHaveBeenCalledTimes(1);
  expect(persister.restoreClient()).toEqual(client({ data: 1, isInvalidated: true }));
});

test("an entry that can't be read is left out", () => {
  const persister = createQueryPersister(queryCache);
  const whole = client({ data: 1 });
  // The two odd entries come before the whole one, so reading has to go on past them.
  const queries = [null, { queryKey: ["odd"], state: null }, ...whole.clientState.queries];
  queryCache.set("client", JSON.stringify({ ...whole, clientState: { ...whole.clientState, queries } }));
  expect(persister.restoreClient()).toEqual(client({ data: 1, isInvalidated: true }));
});
