import type { InfiniteData, Query, QueryClient, QueryKey } from "@tanstack/react-query";

import { uniqueById } from "@/utils/unique-by-id";

type Item = { id: string };

/** A page of any list. One array in it holds the items. */
type Page = { data: Readonly<Record<string, unknown>> };
type LoadedList = InfiniteData<Page>;

const fieldOf = ({ data }: Page): string => Object.keys(data).find((field) => Array.isArray(data[field]))!;
const itemsOf = (page: Page) => page.data[fieldOf(page)] as readonly Item[];
const withItems = (page: Page, items: readonly Item[]): Page => ({
  ...page,
  data: { ...page.data, [fieldOf(page)]: items },
});

const isLong = ({ state }: Query): boolean => ((state.data as Partial<LoadedList> | undefined)?.pages?.length ?? 0) > 1;

/** For `setQueryData`: leaves the first page alone. */
export const startOf = <List extends InfiniteData<unknown>>(list: List | undefined) =>
  list && { pages: list.pages.slice(0, 1) as List["pages"], pageParams: list.pageParams.slice(0, 1) };

/** Whatever refreshes a list loads all its pages again, so of one that no screen shows only the start stays. */
export function keepHiddenListsShort(client: QueryClient): void {
  client.getQueryCache().subscribe(({ query }) => {
    if (query.getObserversCount() > 0 || !isLong(query)) return;
    client.setQueryData(query.queryKey, startOf, { updatedAt: query.state.dataUpdatedAt });
    query.invalidate();
  });
}

/** Loads again what others may have changed, once it is on screen. Of a long list only the start, if the rest fits it. */
export function refreshLists(client: QueryClient, queryKey: QueryKey): void {
  for (const query of client.getQueryCache().findAll({ queryKey })) {
    if (query.isActive() && isLong(query)) void refreshStart(client, query);
    else void client.invalidateQueries({ queryKey: query.queryKey, exact: true }, { cancelRefetch: false });
  }
}

async function refreshStart(client: QueryClient, { queryKey, options }: Query): Promise<void> {
  const request = { ...options, queryKey: [...queryKey, "start"], queryHash: undefined, staleTime: 0, gcTime: 0 };
  const start = await client.fetchInfiniteQuery({ ...request, pages: 1 } as never).catch(() => undefined);
  const list = client.getQueryData<LoadedList>(queryKey);
  if (!start || !list) return;
  const joined = joinStart(list, (start as LoadedList).pages[0]!);
  if (joined) client.setQueryData(queryKey, joined);
  else await client.invalidateQueries({ queryKey, exact: true });
}

/** Nothing when more has changed than what was added and what went to the top. */
function joinStart(list: LoadedList, start: Page): LoadedList | undefined {
  const known = list.pages.flatMap(itemsOf).filter(uniqueById());
  const newest = itemsOf(start);
  const end = known.findIndex(({ id }) => id === newest.at(-1)?.id);
  if (end === -1 || known.slice(0, end).some(isNotIn(newest))) return undefined;
  const first = withItems(start, [...newest, ...itemsOf(list.pages[0]!)].filter(uniqueById()));
  return { ...list, pages: countMovedUp([first, ...list.pages.slice(1)], -newest.filter(isNotIn(known)).length) };
}

function isNotIn(items: readonly Item[]): (item: Item) => boolean {
  const ids = new Set(items.map(({ id }) => id));
  return ({ id }) => !ids.has(id);
}

/** Takes out what was deleted, without loading all pages again. */
export async function removeFromLists(client: QueryClient, queryKey: QueryKey, ids: readonly string[]): Promise<void> {
  // What was asked for before would bring it back.
  await client.cancelQueries({ queryKey });
  client.setQueriesData<LoadedList>({ queryKey }, (list) => list && withoutItems(list, ids));
  refreshLists(client, queryKey);
}

function withoutItems(list: LoadedList, ids: readonly string[]): LoadedList {
  const stays = ({ id }: Item) => !ids.includes(id);
  const known = list.pages.flatMap(itemsOf).filter(uniqueById());
  const pages = list.pages.map((page) => withItems(page, itemsOf(page).filter(stays)));
  return { ...list, pages: countMovedUp(pages, known.length - known.filter(stays).length) };
}

/** By how many places what follows the page has moved up since: by deletions, less what was added. */
export const movedUp = (page: object): number => ("movedUp" in page ? Number(page.movedUp) : 0);

/** Notes it on the last page, by which the next is asked for. */
export const countMovedUp = <Page extends object>(pages: readonly Page[], by: number): Page[] =>
  pages.map((page, index) => (index === pages.length - 1 ? { ...page, movedUp: movedUp(page) + by } : page));
