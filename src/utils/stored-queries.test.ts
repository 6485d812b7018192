/*
 * Plays the end and the next start of the app: one client stores its queries through
 * `storeQueries`, and `restart` fills another from the same storage. That storage and the
 * remembered lengths are shared by the tests, so `beforeEach` empties both before it subscribes,
 * and `afterEach` ends the subscription and its waiting write. A write happens when a test moves
 * the fake time on or reports that the app has left the front.
 */
import { QueryClient, QueryObserver } from "@tanstack/react-query";

import { watchAppInFront } from "@/platform/device/app-in-front";

import { queryStorage } from "./storage";
import { forgetStoredQueries, restoreQueries, storeQueries } from "./stored-queries";

// Returns a function because `stop` calls it. The callback that was passed in can be read from the
// mock's calls.
jest.mock("@/platform/device/app-in-front", () => ({ watchAppInFront: jest.fn(() => () => {}) }));

const DAY = 24 * 60 * 60 * 1000;
/**
 * With an endless `gcTime` no removal is scheduled, so running all timers doesn't empty the cache.
 */
const createClient = () => new QueryClient({ defaultOptions: { queries: { retry: false, gcTime: Infinity } } });

/** What the next start of the app finds. */
function restart(): QueryClient {
  const client = createClient();
  restoreQueries(client);
  return client;
}

let client: QueryClient;
let stop: () => void;

beforeEach(() => {
  jest.useFakeTimers({ now: 100 * DAY });
  forgetStoredQueries();
  client = createClient();
  stop = storeQueries(client);
});
afterEach(() => stop());

test("a change writes what has changed and nothing else, at most once a second", () => {
  client.setQueryData(["one"], "a long text");
  client.setQueryData(["two"], 1);
  jest.runAllTimers();
  // Both queries are stored by now, so the spy sees the second write alone.
  const set = jest.spyOn(queryStorage, "set");
  for (const data of [2, 3, 4]) client.setQueryData(["two"], data);
  jest.runAllTimers();
  expect(set.mock.calls.map(([key]) => key)).toEqual(['["two"]']);
  const next = restart();
  expect([next.getQueryData(["one"]), next.getQueryData(["two"])]).toEqual(["a long text", 4]);
});

test("a change is written before the app may be ended in the background", () => {
  client.setQueryData(["one"], 1);
  // Calls the callback registered last, as if the app went to the background. No timer has run, so
  // the write must happen within this call.
  jest.mocked(watchAppInFront).mock.lastCall![0](false);
  expect(restart().getQueryData(["one"])).toBe(1);
});

// The distance in time counts in both directions: a query dated one day ahead is treated like one
// that is a day old.
test.each([
  { name: "six days old", age: 6 * DAY, isKept: true },
  { name: "older than a week, whatever the others are,", age: 7 * DAY, isKept: false },
  { name: "from a clock that was a day ahead", age: -DAY, isKept: true },
  { name: "from a clock that was a year ahead", age: -365 * DAY, isKept: false },
])("what is $name is kept: $isKept", async ({ age, isKept }) => {
  client.setQueryData(["old"], "old", { updatedAt: Date.now() - age });
  client.setQueryData(["new"], "new");
  jest.runAllTimers();
  for (const next of [restart(), restart()]) {
    expect(next.getQueryData(["new"])).toBe("new");
    expect(next.getQueryData(["old"])).toBe(isKept ? "old" : undefined);
    // It is shown and asked for again.
    const load = jest.fn(async () => "fresh");
    // For the query dated a day ahead, this `staleTime` alone would count the data as fresh. The
    // stored `isInvalidated` is what makes it load.
    await next.fetchQuery({ queryKey: ["old"], queryFn: load, staleTime: DAY });
    expect(load).toHaveBeenCalledTimes(1);
  }
});

test("a query that failed after it held data comes back with its last data", async () => {
  const query = { queryKey: ["chats"], queryFn: async () => Promise.reject(new Error("offline")) };
  client.setQueryData(query.queryKey, "chats");
  // Leaves the query in its error state with the data still there. Its earlier success has marked
  // it as changed and no write has run yet, so `serialize` has to settle it.
  await client.fetchQuery(query).catch(() => {});
  client.setQueryData(["other"], 1);
  jest.runAllTimers();
  expect(restart().getQueryState(query.queryKey)).toMatchObject({ data: "chats", status: "success", error: null });
});

test("a query removed from the cache is removed from the device, and a change made before isn't written any more", () => {
  client.setQueryData(["stored"], 1);
  jest.runAllTimers();
  client.setQueryData(["stored"], 2);
  client.setQueryData(["unwritten"], 1);
  client.clear();
  jest.runAllTimers();
  expect(queryStorage.getAllKeys()).toEqual([]);
});

test("stored queries that can't be read or are of another version are dropped, and the others restored", () => {
  client.setQueryData(["good"], 1);
  // The quotes put backslashes into the query's hash, which `keyOf` replaces for the storage key.
  // Restoring still works because the hash itself is part of the stored text.
  client.setQueryData(["search", 'a "quoted" text'], 2);
  jest.runAllTimers();
  const good = queryStorage.getString('["good"]')!;
  // The JSON cut off here fails to parse, while "null" parses and then fails when its state is
  // read.
  queryStorage.set("cut", good.slice(0, 40));
  queryStorage.set("odd", "null");
  queryStorage.set("other", good.replace(/"version":"[^"]*"/, '"version":"0.0.1 (1)"'));
  const next = restart();
  expect(next.getQueryData(["search", 'a "quoted" text'])).toBe(2);
  expect(next.getQueryCache().getAll()).toHaveLength(2);
  expect(queryStorage.getAllKeys()).toHaveLength(2);
});

test("when the room is short, queries in use are stored first, then the newest", () => {
  const chat = "x".repeat(300_000);
  client.setQueryData(["status"], "small");
  // A subscribed observer makes the query active, which puts it first although it is the oldest.
  const stopWatching = new QueryObserver(client, { queryKey: ["status"], staleTime: Infinity }).subscribe(() => {});
  for (let index = 0; index < 20; index++) {
    // Longer than the write delay, so the chat before is written first, and each chat gets a time
    // of its own to be sorted by.
    jest.advanceTimersByTime(2000);
    client.setQueryData(["chat", index], chat);
  }
  // Exceeds the limit on its own, so it is left out although it is the newest, and takes no room
  // from the others.
  client.setQueryData(["endless"], "x".repeat(3_000_000));
  jest.advanceTimersByTime(2000);
  const kept = restart()
    .getQueryCache()
    .getAll()
    .map(({ queryKey }) => queryKey.at(-1));
  // Of 2,000,000 characters, six chats of a little over 300,000 each and the small query fit; a
  // seventh chat would need more than 2,100,000.
  expect(kept).toEqual(["status", 14, 15, 16, 17, 18, 19]);
  stopWatching();
});
