import {
  focusManager,
  onlineManager,
  type InfiniteData,
  type Query,
  type QueryCacheNotifyEvent,
  type QueryClient,
  type QueryFilters,
  type QueryKey,
} from "@tanstack/react-query";

import { uniqueById } from "@/utils/unique-by-id";

type Item = { id: string };

/** A page of any list, or the response of a list without pages. `data` has one array, which holds the items. */
type Page = { data: Readonly<Record<string, unknown>> };
type CachedList = InfiniteData<Page>;

const fieldOf = ({ data }: Page): string => Object.keys(data).find((field) => Array.isArray(data[field]))!;
const itemsOf = (page: Page) => page.data[fieldOf(page)] as readonly Item[];
const withItems = (page: Page, items: readonly Item[]): Page => ({
  ...page,
  data: { ...page.data, [fieldOf(page)]: items },
});

export const hasManyPages = ({ state }: Query): boolean =>
  ((state.data as Partial<CachedList> | undefined)?.pages?.length ?? 0) > 1;

/** For `setQueryData`: removes all pages but the first. */
export const onlyFirstPage = <List extends InfiniteData<unknown>>(list: List | undefined) =>
  list && { pages: list.pages.slice(0, 1) as List["pages"], pageParams: list.pageParams.slice(0, 1) };

/**
 * Removes all pages but the first from lists that no screen shows. React Query loads every page again when it refreshes
 * a list, one after the other.
 */
export function trimHiddenLists(client: QueryClient): void {
  client.getQueryCache().subscribe(({ query }) => {
    if (query.getObserversCount() > 0 || !hasManyPages(query)) return;
    client.setQueryData(query.queryKey, onlyFirstPage, { updatedAt: query.state.dataUpdatedAt });
    query.invalidate();
  });
}

/**
 * Reloads lists that may have changed on the server: those on screen now, the others when they are shown. Of a list
 * with many pages it loads only the first, unless that doesn't fit the others any more.
 */
export const refreshLists = (client: QueryClient, queryKey: QueryKey): void => refreshAll(client, { queryKey });

function refreshAll(client: QueryClient, lists: QueryFilters): void {
  for (const query of client.getQueryCache().findAll(lists)) void refreshList(client, query);
}

/** The same after an item was added. Resolves when the lists on screen have it. */
export async function refreshExtendedLists(client: QueryClient, queryKey: QueryKey): Promise<void> {
  // The response to an earlier request would lack the item.
  await client.cancelQueries({ queryKey });
  const lists = client.getQueryCache().findAll({ queryKey });
  await Promise.all(lists.map((list) => refreshList(client, list)));
}

/** Whether a response has arrived in the cache. */
export const isLoad = (event: QueryCacheNotifyEvent): boolean =>
  event.type === "updated" && event.action.type === "success" && !event.action.manual;

/**
 * Lists with a page that was loaded while a change was on its way. If the server had already deleted an item by then, the
 * page began too late.
 */
const uncertain = new WeakSet<Query>();

/**
 * Refreshes lists with many pages when the app returns to the front or gets a connection, and when another view shows
 * them. React Query must not do that, since it would load all pages. Returns a function that stops this.
 */
export function refreshLongLists(client: QueryClient): () => void {
  const cache = client.getQueryCache();
  function refreshVisible(isBack: boolean) {
    const lists = cache.findAll({ type: "active", predicate: hasManyPages });
    if (isBack) for (const list of lists) void refreshFirstPage(client, list);
  }
  const stops = [
    focusManager.subscribe(refreshVisible),
    onlineManager.subscribe(refreshVisible),
    cache.subscribe((event) => {
      const { type, query } = event;
      if (type === "observerAdded" && hasManyPages(query) && query.isStale()) void refreshFirstPage(client, query);
      if (!isLoad(event)) return;
      if (client.isMutating() > 0) uncertain.add(query);
      else if (!query.state.fetchMeta?.fetchMore) uncertain.delete(query);
    }),
  ];
  return () => stops.forEach((stop) => stop());
}

const refreshList = (client: QueryClient, query: Query): Promise<void> =>
  query.isActive() && hasManyPages(query)
    ? refreshFirstPage(client, query)
    : client.invalidateQueries({ queryKey: query.queryKey, exact: true }, { cancelRefetch: false });

async function refreshFirstPage(client: QueryClient, query: Query): Promise<void> {
  const { queryKey, options, state } = query;
  const request = { ...options, queryKey: [...queryKey, "first page"], queryHash: undefined, staleTime: 0, gcTime: 0 };
  const loaded = await client.fetchInfiniteQuery({ ...request, pages: 1 } as never).catch(() => undefined);
  const list = client.getQueryData<CachedList>(queryKey);
  const isReloading = query.state.fetchStatus === "fetching" && !query.state.fetchMeta?.fetchMore;
  // After a sign-out, the list is gone or belongs to the next user.
  if (!loaded || !list || list !== query.state.data || isReloading) return;
  const merged = !uncertain.has(query) && mergeFirstPage(list, (loaded as CachedList).pages[0]!, list === state.data);
  if (!merged) return client.invalidateQueries({ queryKey, exact: true });
  // A page that is still loading would be added to the list as it was before.
  void query.cancel({ revert: true });
  client.setQueryData(queryKey, merged);
}

/**
 * Puts a newly loaded first page into the list. Works if items were only added or moved to the top; returns undefined
 * after any other change, which the other pages may contain too.
 *
 * Set `isUnchanged` to false if another page has arrived since the request: it may have been loaded after the items were
 * added, and a shift for them would skip as many. Without it, some may be loaded twice, which does no harm.
 */
function mergeFirstPage(list: CachedList, page: Page, isUnchanged: boolean): CachedList | undefined {
  const known = list.pages.flatMap(itemsOf).filter(uniqueById());
  const newest = itemsOf(page);
  const end = known.findIndex(({ id }) => id === newest.at(-1)?.id);
  if (end === -1 || known.slice(0, end).some(isNotIn(newest))) return undefined;
  const first = withItems(page, [...newest, ...itemsOf(list.pages[0]!)].filter(uniqueById()));
  const added = isUnchanged ? newest.filter(isNotIn(known)).length : 0;
  return { ...list, pages: addShift([first, ...list.pages.slice(1)], -added) };
}

export function isNotIn(items: readonly Item[]): (item: Item) => boolean {
  const ids = new Set(items.map(({ id }) => id));
  return ({ id }) => !ids.has(id);
}

/** A change of all lists with a key. Added items need no mention: the server puts them at the top. */
export type ListChange = {
  queryKey: QueryKey;
  /** The ids of deleted items. */
  removed?: readonly string[];
  /** An item's id and its new values. */
  changed?: Item & Readonly<Record<string, unknown>>;
};

/** Shows a change that the server has made, without loading all pages again. */
export function updateLists(client: QueryClient, { queryKey, removed = [], changed }: ListChange): Promise<void> {
  const update = (item: Item) => (item.id === changed?.id ? { ...item, ...changed } : item);
  return writeLists(client, { queryKey }, (list) =>
    changeItems(list, (items) => items.filter(({ id }) => !removed.includes(id)).map(update)),
  );
}

/** The same for any change. The lists are then loaded again. */
export async function writeLists(client: QueryClient, lists: QueryFilters, change: (list: object) => object) {
  // The response to an earlier request would undo it.
  await client.cancelQueries(lists);
  client.setQueriesData<object>(lists, (list) => list && change(list));
  refreshAll(client, lists);
}

/** The items of a cached list, on all its pages. */
export const itemsIn = (list: object): readonly Item[] =>
  (isPaged(list) ? list.pages : [list as Page]).flatMap(itemsOf);

/** Changes the items of a cached list, on all its pages. `field` is the name of the array that holds them. */
export function changeItems<List extends object>(
  list: List,
  change: (items: readonly Item[], field: string) => readonly Item[],
): List {
  const changePage = (page: Page) => withItems(page, change(itemsOf(page), fieldOf(page)));
  if (!isPaged(list)) return changePage(list as never) as never;
  const countOf = (pages: readonly Page[]) => new Set(pages.flatMap(itemsOf).map(({ id }) => id)).size;
  const pages = list.pages.map(changePage);
  return { ...list, pages: addShift(pages, countOf(list.pages) - countOf(pages)) };
}

const isPaged = (list: object): list is CachedList => "pages" in list;

/**
 * How many places the items after this page have moved up on the server since it was loaded: one for each deleted item,
 * less one for each added item. The request for the next page has to start that much earlier.
 */
export const shiftOf = (page: object): number => ("shift" in page ? Number(page.shift) : 0);

/** Adds to the shift of the last page, from which the request for the next one is made. */
export const addShift = <Page extends object>(pages: readonly Page[], by: number): Page[] =>
  pages.map((page, index) => (index === pages.length - 1 ? { ...page, shift: shiftOf(page) + by } : page));
