/*
 * Runs the query options against a real `QueryClient` whose requests are answered by
 * `serveRequests`. The cache keeps whole responses and `select` shapes them for screens, so some
 * tests read the cache and others an observer or `select` itself. The tests of paged lists check
 * which page is asked for next and what ends a list: an empty, short or repeated page, or a
 * reached total. The last test checks that partial keys find the right cache entries.
 */
import { InfiniteQueryObserver, QueryClient, QueryObserver, type InfiniteData } from "@tanstack/react-query";

import { useBackend } from "./server-url";
import { QOI } from "./paged-queries";
import { projectFromLists, projectKeys, QO } from "./queries";
import { refusal, serveRequests, success } from "./test-support";

let client: QueryClient;
// A new client for each test keeps cached responses from leaking into the next one. With an
// infinite `gcTime` no clean-up timers are started, which could keep Jest from exiting.
beforeEach(() => (client = new QueryClient({ defaultOptions: { queries: { staleTime: 60_000, gcTime: Infinity } } })));
afterEach(() => {
  client.clear();
  jest.restoreAllMocks();
  // The address lives in a store that outlasts a test, so the one set below has to be removed
  // again.
  useBackend.getState().setUrl(null);
});

test.each([
  { response: { tree: [{ id: "f", name: "Work" }] }, folders: [{ id: "f", name: "Work" }] },
  { response: {}, folders: [] },
  { response: { tree: null }, folders: [] },
])("reads the folders of $response", async ({ response, folders }) => {
  serveRequests({ "POST /v1/user/folders/list-folder-tree": () => success(response) });
  const observer = new QueryObserver(client, QO.ChatFolders);
  // `refetch` loads without a subscription, so there is nothing to unsubscribe afterwards.
  await observer.refetch();
  expect(observer.getCurrentResult().data).toEqual(folders);
});

test("the cache holds the response, and screens get its data", async () => {
  serveRequests({ "GET /v1/user/status": () => success({ userPlan: "PLUS" }) });
  await client.prefetchQuery(QO.UserStatus);
  // The key comes from a getter that builds it anew. It still finds the entry, because React Query
  // compares keys by content and the address hasn't changed.
  expect(client.getQueryData(QO.UserStatus.queryKey)).toEqual({ data: { userPlan: "PLUS" } });
  expect(new QueryObserver(client, QO.UserStatus).getCurrentResult().data).toEqual({ userPlan: "PLUS" });
});

test("every member uses the current address of the server", () => {
  // A function, so that the getters are read after `setUrl`. Keys taken before it would hold the
  // earlier address.
  const addresses = () =>
    [QO.ChatFolders, QO.PinnedChats, QO.ProjectInvitations, QO.UserSettings, QO.UserStatus, QOI.ChatHistory]
      .concat(QOI.SharedCrafts as never, QOI.VaultItems as never)
      .map(({ queryKey }) => (queryKey[0] as { baseUrl: string }).baseUrl);
  useBackend.getState().setUrl("https://staging.test/api");
  // A set with a single address proves that no key differs.
  expect(new Set(addresses())).toEqual(new Set(["https://staging.test/api"]));
});

test("a query without its id or text isn't sent", async () => {
  const { sent } = serveRequests({});
  // The first two have an empty search text, the third has no message id. Each gets `skipToken` in
  // place of a query function.
  const questions = [QO.ChatSearch(""), QO.ChatSearch(), QO.ProjectSuggestion("chat", undefined)];
  const stops = questions.map((options) => new QueryObserver(client, options as never).subscribe(() => {}));
  stops.push(new InfiniteQueryObserver(client, QOI.ProjectChats(undefined, "MY_THREADS") as never).subscribe(() => {}));
  // Subscribing is what would start a request. Waiting for one turn of the event loop gives a
  // wrongly started one time to show up in `sent`.
  await new Promise(setImmediate);
  stops.forEach((stop) => stop());
  expect(sent).toHaveLength(0);
});

test("a chat that moved while pages were loaded shows once, and an empty page ends the history", async () => {
  const chat = (id: string) => ({ id, title: id, updatedAt: 1 });
  // Chat b moves from the first page to the second between two requests, as happens when a newer
  // chat pushes it down.
  const pages = [[chat("a"), chat("b")], [chat("b"), chat("c")], []];
  const { sent } = serveRequests({ "POST /v1/user/history": () => success({ history: pages.shift() }) });
  // Five pages are allowed, but loading stops after the third, which is empty. The bodies below
  // confirm that page 4 isn't requested.
  const list = await client.fetchInfiniteQuery({ ...QOI.ChatHistory, pages: 5 });
  const shown = QOI.ChatHistory.select!(list).pages.map(({ history }) => history.map(({ id }) => id));
  // The later copy of b is dropped and the pages stay separate, so the empty last one remains.
  expect(shown).toEqual([["a", "b"], ["c"], []]);
  expect(sent.map(({ body }) => body)).toEqual([1, 2, 3].map((page) => ({ limit: 15, page })));
});

// The next offset is the count of loaded items: 20 + 20 = 40, which ends a list of 40 but not one
// of 45. A page of 19 ends the list although 39 is less than 45.
test.each([
  { loaded: [20, 20], total: 40, next: undefined },
  { loaded: [20, 20], total: 45, next: 40 },
  { loaded: [20, 19], total: 45, next: undefined },
])("the next page of the vault begins at $next after $loaded of $total", ({ loaded, total, next }) => {
  const pages = loaded.map((length, page) => ({
    data: {
      attachments: Array.from({ length }, (_, index) => ({ id: `${page}-${index}`, type: "FILE" as const })),
      total,
      storageInfo: { used: 0, limit: 1 },
    },
  }));
  expect(QOI.VaultItems.getNextPageParam(pages.at(-1)!, pages, 0, [])).toBe(next);
});

test("shared crafts number their pages with strings; project chats use the server's offsets and show once", async () => {
  const thread = (id: number) => ({ id: String(id), title: "", updatedAt: 1, type: "OWNED" });
  // Ids are made from `sent.length`, which already counts the current request, so every page
  // differs. The project's pages hold threads 1 and 2, then 2 and 3, which leaves 1, 2, 3 once the
  // repeated one is dropped.
  const { sent } = serveRequests({
    "GET /v1/user/crafts/manage": () =>
      success({ crafts: [{ id: String(sent.length), craft: {} }], pagination: { hasNextPage: true } }),
    "POST /v2/projects/history/p": () =>
      success({
        threads: [thread(sent.length), thread(sent.length + 1)],
        counts: { my_threads: sent.length, shared_threads: 0 },
        pagination: { hasMore: true, offset: 5, limit: 7 },
      }),
  });
  const chats = QOI.ProjectChats("p", "MY_THREADS");
  const list = await client.fetchInfiniteQuery({ ...chats, pages: 2 } as never);
  expect(chats.select!(list as never)).toEqual({
    counts: { my_threads: 1, shared_threads: 0 },
    threads: [1, 2, 3].map(thread),
  });
  await client.fetchInfiniteQuery({ ...QOI.SharedCrafts, pages: 2 });
  // The second offset is the server's 5 + 7 = 12, not the requested limit of 20. Requests without
  // a body are compared by their path, which contains the page number.
  expect(sent.map(({ path, body }) => body ?? path)).toEqual([
    { limit: 20, offset: 0, tab: "MY_THREADS" },
    { limit: 20, offset: 12, tab: "MY_THREADS" },
    "/v1/user/crafts/manage?limit=10&page=1",
    "/v1/user/crafts/manage?limit=10&page=2",
  ]);
});

/**
 * Repeated calls give the same ids. Items carry both `id` and `chatId`, because shared chats are
 * identified by the latter.
 */
const numbered = (length: number, fields: object = {}) =>
  Array.from({ length }, (_, index) => ({ id: `${index}`, chatId: `${index}`, title: "", updatedAt: 1, ...fields }));

// Every response is a full page, and those with a total or a flag promise more. Only the repeated
// ids can therefore end the list.
test.each([
  { name: "chats", list: QOI.ChatHistory, response: { history: numbered(15) } },
  {
    name: "chats of a project",
    list: QOI.ProjectChats("p", "MY_THREADS"),
    response: {
      threads: numbered(20, { type: "OWNED" }),
      counts: { my_threads: 99, shared_threads: 0 },
      pagination: { hasMore: true, offset: 0, limit: 20 },
    },
  },
  { name: "projects", list: QOI.Projects(), response: { projects: numbered(20) } },
  { name: "shared chats", list: QOI.SharedChats, response: { history: numbered(10), hasMore: true } },
  {
    name: "shared crafts",
    list: QOI.SharedCrafts,
    response: { crafts: numbered(10, { craft: {} }), pagination: { hasNextPage: true } },
  },
  {
    name: "the vault",
    list: QOI.VaultItems,
    response: { attachments: numbered(20, { type: "FILE" }), total: 99, storageInfo: { used: 0 } },
  },
])("a server that repeats the same page of $name gets two requests", async ({ list, response }) => {
  const { sent } = serveRequests({});
  // This takes the place of the routes of `serveRequests`, so it has to record each request in
  // `sent` itself.
  jest.mocked(fetch).mockImplementation(async () => {
    sent.push({} as never);
    return success(response);
  });
  await client.fetchInfiniteQuery({ ...list, pages: 9 } as never);
  // The second request is needed to notice the repetition; without that check, nine would be sent.
  expect(sent).toHaveLength(2);
});

test.each([
  { name: "projects", list: QOI.Projects(), responseWith: (projects: unknown[]) => ({ projects }), next: 2 },
  {
    name: "the vault",
    list: QOI.VaultItems,
    // The invalid item and 19 valid ones make 20 received, of which 19 are kept. Counting only
    // those would look like a short last page, so the next offset has to be 20.
    responseWith: (attachments: unknown[]) => ({ attachments, total: 45, storageInfo: { used: 0 } }),
    next: 20,
  },
])("an invalid item in a full page doesn't end the list of $name", async ({ list, responseWith, next }) => {
  serveRequests({});
  jest.mocked(fetch).mockImplementation(async () => success(responseWith([{}, ...numbered(19, { type: "FILE" })])));
  const { pages } = (await client.fetchInfiniteQuery(list as never)) as InfiniteData<never>;
  const first = list.initialPageParam as never;
  expect(list.getNextPageParam(pages[0]!, pages, first, [first])).toBe(next);
});

test("a project is found in any loaded list, and partial keys match the right lists", async () => {
  // The two lists hold different projects, told apart by the filter in the path. Project two is
  // thus found only if the search goes beyond the first list.
  serveRequests({
    "GET /v2/projects": ({ path }) => success({ projects: [{ id: path.includes("ALL") ? "one" : "two", name: "" }] }),
    "POST /v2/projects/history/one": () => refusal(500),
  });
  await client.prefetchInfiniteQuery(QOI.Projects());
  await client.prefetchInfiniteQuery(QOI.Projects({ filter: "MY", searchQuery: "t" }));
  expect(projectFromLists(client, "two")).toMatchObject({ data: { project: { id: "two" }, memory: null } });
  expect(projectFromLists(client, "three")).toBeUndefined();

  for (const tab of ["MY_THREADS", "SHARED_THREADS"] as const) {
    // `build` adds an entry to the cache without sending a request, which is enough to match keys.
    client.getQueryCache().build(client, QOI.ProjectChats("one", tab) as never);
    client.getQueryCache().build(client, QOI.ProjectChats("two", tab) as never);
  }
  const matches = (queryKey: readonly unknown[]) => client.getQueryCache().findAll({ queryKey }).length;
  // React Query matches an object in a key by the fields given. Without a `path`, the key matches
  // both tabs of both projects, hence 4; with an id only the two tabs of that project.
  expect([projectKeys.lists(), projectKeys.chats("one"), projectKeys.chats()].map(matches)).toEqual([2, 2, 4]);
});
