/*
 * Runs the handling of loaded lists against a small paged service, with real queries and
 * observers. Tests change `stored`, call the code and compare what the list shows with what the
 * service has, while `requests` tells how much was loaded for it. The same cases run for three
 * lists that differ in paging and in the shape of their data.
 */
import { InfiniteQueryObserver, QueryClient } from "@tanstack/react-query";

import { keepHiddenListsShort, refreshLists, removeFromLists } from "./loaded-lists";
import { QOI } from "./paged-queries";
import { serveRequests, success } from "./test-support";

type Item = { id: string; title: string; updatedAt: number; type: string };
const item = (id: string | number): Item => ({ id: String(id), title: "", updatedAt: 1, type: "FILE" });
const items = (length: number) => Array.from({ length }, (_, index) => item(index));

let client: QueryClient;
/** What the service has now. */
let stored: Item[];
/**
 * Counts pages served. `scroll` sets it back to zero, so tests see only what came after.
 */
let requests: number;
let stop: () => void;

beforeEach(() => {
  // Without an age limit data become stale only by being invalidated, and hidden lists stay in the
  // cache, so neither adds requests of its own.
  client = new QueryClient({ defaultOptions: { queries: { retry: false, staleTime: Infinity, gcTime: Infinity } } });
  keepHiddenListsShort(client);
  requests = 0;
  const page = (offset: number, limit: number) => {
    requests += 1;
    return stored.slice(offset, offset + limit);
  };
  serveRequests({
    "POST /v1/user/vault/list": ({ body }) => {
      const { offset, limit } = body as { offset: number; limit: number };
      return success({ attachments: page(offset, limit), total: stored.length, storageInfo: { used: 0 } });
    },
    "POST /v2/projects/history/p": ({ body }) => {
      const { offset, limit } = body as { offset: number; limit: number };
      return success({
        threads: page(offset, limit),
        counts: { my_threads: stored.length, shared_threads: 0 },
        pagination: { offset, limit, hasMore: offset + limit < stored.length },
      });
    },
    "GET /v2/projects": ({ path }) => {
      // Projects are asked for by page number from 1, the other lists by offset: page 2 starts at
      // item 20.
      const number = Number(new URLSearchParams(path.split("?")[1]).get("page"));
      return success({ projects: page((number - 1) * 20, 20) });
    },
  });
});
afterEach(() => {
  stop();
  client.clear();
  jest.restoreAllMocks();
});

/**
 * Gives requests that nobody awaits, such as those of `refreshLists`, time to finish.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 20));

const LISTS = [
  { name: "the vault", list: () => QOI.VaultItems },
  { name: "the chats of a project", list: () => QOI.ProjectChats("p", "MY_THREADS") },
  { name: "the projects", list: () => QOI.Projects() },
];

/** Puts a list on screen and scrolls it through so many pages. */
async function scroll(list: { queryKey: readonly unknown[] }, pages: number) {
  const observer = new InfiniteQueryObserver(client, list as never);
  // The subscription makes the query count as on screen; `stop` takes it off again.
  stop = observer.subscribe(() => {});
  await settle();
  for (let page = 1; page < pages; page++) await observer.fetchNextPage();
  const shown = () => {
    const data = observer.getCurrentResult().data as unknown as Record<string, Item[]> | Item[];
    return (Array.isArray(data) ? data : (data.attachments ?? data.threads!)).map(({ id }) => id);
  };
  const toEnd = async () => {
    while (observer.getCurrentResult().hasNextPage) await observer.fetchNextPage();
    return shown();
  };
  requests = 0;
  return { shown, toEnd };
}

const ids = () => stored.map(({ id }) => id);

// Three pages of 20 are loaded from 130 items, so 60 are known and 70 are still to come.
describe.each(LISTS)("$name", ({ list }) => {
  test.each([
    { name: "what is deleted", gone: ["3"] },
    { name: "a whole page", gone: items(20).map(({ id }) => id) },
    { name: "more than a page", gone: items(45).map(({ id }) => id), loaded: 4 },
    { name: "what stands last", gone: ["59"] },
  ])("$name goes at once and takes no others along", async ({ gone, loaded = 1 }) => {
    stored = items(130);
    const { shown, toEnd } = await scroll(list(), 3);
    // The service has to forget the items first, or the refresh would bring them back.
    stored = stored.filter(({ id }) => !gone.includes(id));
    await removeFromLists(client, list().queryKey, gone);
    // Checked before the refresh can finish: the items go without waiting for the service.
    expect(shown()).toEqual(ids().slice(0, 60 - gone.length));
    await settle();
    expect(requests).toBe(loaded);
    // After one deletion item 60 stands at offset 59, so asking from offset 60 would skip it.
    // Scrolling to the end shows any such gap, and any duplicate.
    expect(await toEnd()).toEqual(ids());
  });

  test.each([
    { name: "nothing has changed", change: () => stored, loaded: 1 },
    { name: "something was added", change: () => [item("new"), ...stored], loaded: 1 },
    { name: "the last came to the top", change: () => [stored.at(-1)!, ...stored.slice(0, -1)], loaded: 1 },
    { name: "something was deleted elsewhere", change: () => stored.slice(1), loaded: 4 },
    {
      name: "more was added than a page shows",
      // The new start holds only unknown items, so nothing tells where it joins the old list.
      change: () => [...items(30).map(({ id }) => item(`new-${id}`)), ...stored],
      loaded: 4,
    },
  ])("a refresh when $name costs $loaded requests", async ({ change, loaded }) => {
    stored = items(130);
    const { shown, toEnd } = await scroll(list(), 3);
    stored = change();
    refreshLists(client, list().queryKey);
    await settle();
    // Joining an added item to the start makes the list 61 long, hence only the first 60 are
    // compared.
    expect(shown().slice(0, 60)).toEqual(ids().slice(0, 60));
    expect(requests).toBe(loaded);
    expect(await toEnd()).toEqual(ids());
  });

  test("only its start stays when it leaves the screen, and comes anew with one request", async () => {
    stored = items(130);
    await scroll(list(), 4);
    stop();
    const { shown } = await scroll(list(), 1);
    expect(shown()).toEqual(ids().slice(0, 20));
    stop();
    await client.prefetchInfiniteQuery(list() as never);
    // A list of one page isn't invalidated when it leaves the screen, so the prefetch finds it
    // fresh.
    expect(requests).toBe(0);
  });
});
