import { InfiniteQueryObserver, MutationObserver, QueryClient } from "@tanstack/react-query";

import { uniqueById } from "@/utils/unique-by-id";

import { refreshLists, refreshLongLists, trimHiddenLists, updateLists } from "./cached-lists";
import { QOI } from "./paged-queries";
import { serveRequests, success } from "./test-support";

type Item = { id: string; title: string; updatedAt: number; type: string };
const item = (id: string | number): Item => ({ id: String(id), title: "", updatedAt: 1, type: "FILE" });
const items = (length: number) => Array.from({ length }, (_, index) => item(index));

let client: QueryClient;
/** What the server has now. */
let stored: Item[];
let requests: number;
let stop: () => void;

beforeEach(() => {
  client = new QueryClient({ defaultOptions: { queries: { retry: false, staleTime: Infinity, gcTime: Infinity } } });
  trimHiddenLists(client);
  refreshLongLists(client);
  requests = 0;
  const page = (offset: number, limit: number) => {
    requests += 1;
    return stored.slice(offset, offset + limit);
  };
  const numbered = (number: number, limit: number) => page((number - 1) * limit, limit);
  const numberIn = (path: string) => Number(new URLSearchParams(path.split("?")[1]).get("page"));
  serveRequests({
    "POST /v1/user/vault/list": ({ body }) => {
      const { offset, limit } = body as { offset: number; limit: number };
      return success({ attachments: page(offset, limit), total: stored.length, storageInfo: { used: 0 } });
    },
    "POST /v1/user/history": ({ body }) => {
      const { page: number, limit } = body as { page: number; limit: number };
      return success({ history: numbered(number, limit) });
    },
    "POST /v2/projects/history/p": ({ body }) => {
      const { offset, limit } = body as { offset: number; limit: number };
      return success({
        threads: page(offset, limit),
        counts: { my_threads: stored.length, shared_threads: 0 },
        pagination: { offset, limit, hasMore: offset + limit < stored.length },
      });
    },
    "GET /v2/projects": ({ path }) => success({ projects: numbered(numberIn(path), 20) }),
    "GET /v1/user/crafts/manage": ({ path }) =>
      success({
        crafts: numbered(numberIn(path), 10).map((craft) => ({ ...craft, craft: {} })),
        pagination: { hasNextPage: numberIn(path) * 10 < stored.length },
      }),
    "POST /v1/user/shareChat/history": ({ body }) => {
      const { page: number } = body as { page: number };
      const history = numbered(number, 10).map(({ id }) => ({ chatId: id }));
      return success({ history, hasMore: number * 10 < stored.length });
    },
  });
});
afterEach(() => {
  stop();
  client.clear();
  jest.restoreAllMocks();
});

const settle = () => new Promise((resolve) => setTimeout(resolve, 20));

const LISTS = [
  { name: "the chats", list: () => QOI.ChatHistory, size: 15 },
  { name: "the vault", list: () => QOI.VaultItems, size: 20 },
  { name: "the chats of a project", list: () => QOI.ProjectChats("p", "MY_THREADS"), size: 20 },
  { name: "the projects", list: () => QOI.Projects(), size: 20 },
  { name: "the shared chats", list: () => QOI.SharedChats, size: 10 },
  { name: "the shared crafts", list: () => QOI.SharedCrafts, size: 10 },
];

/** What readers get of a list: its items, or its pages. */
function itemsIn(data: unknown): Item[] {
  if (Array.isArray(data)) return data.flatMap(itemsIn).filter(uniqueById());
  const { pages, ...page } = data as { pages?: unknown[] } & Partial<Item>;
  if (pages) return itemsIn(pages);
  return page.id === undefined ? itemsIn(Object.values(page).find(Array.isArray)) : [page as Item];
}

/** Puts a list on screen and scrolls it through so many pages. */
async function scroll(list: { queryKey: readonly unknown[] }, pages: number) {
  const observer = new InfiniteQueryObserver(client, list as never);
  stop = observer.subscribe(() => {});
  await settle();
  for (let page = 1; page < pages; page++) await observer.fetchNextPage();
  const shown = () => itemsIn(observer.getCurrentResult().data).map(({ id }) => id);
  const hasNextPage = () => observer.getCurrentResult().hasNextPage;
  const toEnd = async () => {
    while (hasNextPage()) await observer.fetchNextPage();
    return shown();
  };
  requests = 0;
  return { shown, next: () => observer.fetchNextPage(), hasNextPage, toEnd };
}

const ids = () => stored.map(({ id }) => id);

/** Pages that were loaded when something happens. */
const LOADED = 3;

describe.each(LISTS)("$name", ({ list, size }) => {
  beforeEach(() => (stored = items(6.5 * size)));

  test.each([
    { name: "one item", from: 3, to: 4 },
    { name: "a whole page", from: 0, to: size },
    { name: "more than a page", from: 0, to: 2.5 * size, loaded: 1 + LOADED },
    { name: "the last item", from: LOADED * size - 1, to: LOADED * size },
  ])("deleting $name removes it at once and skips no other item", async ({ from, to, loaded = 1 }) => {
    const { shown, toEnd } = await scroll(list(), LOADED);
    const gone = ids().slice(from, to);
    stored = stored.filter(({ id }) => !gone.includes(id));
    await updateLists(client, { queryKey: list().queryKey, removed: gone });
    expect(shown()).toEqual(ids().slice(0, LOADED * size - gone.length));
    await settle();
    expect(requests).toBe(loaded);
    expect(await toEnd()).toEqual(ids());
  });

  test("a page that loads while the response to a deletion is on its way skips no item", async () => {
    const { next, shown, toEnd } = await scroll(list(), LOADED);
    const [id] = ids();
    stored = stored.slice(1);
    const onSuccess = () => updateLists(client, { queryKey: list().queryKey, removed: [id!] });
    await new MutationObserver(client, { mutationFn: next, onSuccess }).mutate();
    await settle();
    expect(shown()).toEqual(ids().slice(0, shown().length));
    expect(await toEnd()).toEqual(ids());
  });

  test("at the end of the list, deletions bring no further page", async () => {
    const { toEnd, hasNextPage } = await scroll(list(), LOADED);
    await toEnd();
    stored = stored.slice(2);
    await updateLists(client, { queryKey: list().queryKey, removed: ["0", "1"] });
    await settle();
    expect(hasNextPage()).toBe(false);
  });

  test("a changed item shows at once, however far down it is", async () => {
    const { shown } = await scroll(list(), LOADED);
    const id = shown().at(-1)!;
    await updateLists(client, { queryKey: list().queryKey, changed: { id, title: "Changed" } });
    expect(JSON.stringify(client.getQueryData(list().queryKey))).toContain("Changed");
    await settle();
    expect(JSON.stringify(client.getQueryData(list().queryKey))).toContain("Changed");
    expect(requests).toBe(1);
  });

  test.each([
    { name: "nothing has changed", change: () => stored, loaded: 1 },
    { name: "something was added", change: () => [item("new"), ...stored], loaded: 1 },
    { name: "the last item moved to the top", change: () => [stored.at(-1)!, ...stored.slice(0, -1)], loaded: 1 },
    { name: "something was deleted elsewhere", change: () => stored.slice(1), loaded: 1 + LOADED },
    {
      name: "more was added than a page shows",
      change: () => [...items(1.5 * size).map(({ id }) => item(`new-${id}`)), ...stored],
      loaded: 1 + LOADED,
    },
  ])("a refresh when $name sends $loaded requests", async ({ change, loaded }) => {
    const { shown, toEnd } = await scroll(list(), LOADED);
    stored = change();
    refreshLists(client, list().queryKey);
    await settle();
    expect(shown().slice(0, LOADED * size)).toEqual(ids().slice(0, LOADED * size));
    expect(requests).toBe(loaded);
    expect(await toEnd()).toEqual(ids());
  });

  test("a next page that loads during a refresh loses nothing that is new", async () => {
    const { shown, next, toEnd } = await scroll(list(), LOADED);
    stored = [item("new"), ...stored];
    refreshLists(client, list().queryKey);
    void next();
    await settle();
    expect(shown().slice(0, LOADED * size)).toEqual(ids().slice(0, LOADED * size));
    expect(await toEnd()).toEqual(ids());
  });

  test("only the first page stays when no screen shows the list, and reloads with one request", async () => {
    await scroll(list(), LOADED);
    stop();
    const { shown } = await scroll(list(), 1);
    expect(shown()).toEqual(ids().slice(0, size));
    stop();
    await client.prefetchInfiniteQuery(list() as never);
    expect(requests).toBe(0);
  });
});
