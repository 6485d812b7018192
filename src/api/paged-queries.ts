import {
  infiniteQueryOptions,
  keepPreviousData,
  skipToken,
  type InfiniteData,
  type QueryFunction,
  type QueryFunctionContext,
} from "@tanstack/react-query";

import { uniqueById } from "@/utils/unique-by-id";

import { receivedLength } from "./response-checks";
import type {
  GetV1UserCraftsManageResponse,
  GetV2ProjectsResponse,
  PostV1UserHistoryResponse,
  PostV1UserVaultListResponse,
  PostV2ProjectsHistoryIdResponse,
  SharedChatPage,
} from "./generated/types.gen";
import { shiftOf } from "./cached-lists";
import {
  getV1UserCraftsManageInfiniteOptions,
  getV2ProjectsInfiniteOptions,
  postV1UserHistoryInfiniteOptions,
  postV1UserVaultListInfiniteOptions,
  postV2ProjectsHistoryIdInfiniteOptions,
} from "./operations";
import type { ProjectChatTab, ProjectFilter } from "./records";
import { getSharedChatsPage, SHARED_LINKS_PER_PAGE } from "./sharing";

const MINUTE = 60_000;
const CHATS_PER_PAGE = 15;
const ITEMS_PER_PAGE = 20;

type Items = readonly { id: string }[];

/**
 * Whether the last page has only known items. The list ends there, or a server that repeats a page would never stop.
 */
function addsNothing(pages: readonly Items[]): boolean {
  const known = new Set(pages.slice(0, -1).flatMap((items) => items.map(({ id }) => id)));
  return pages.at(-1)!.every(({ id }) => known.has(id));
}

/**
 * The number of the next page. After deletions the next items may have moved up to a page that was loaded before. It is
 * loaded again then, and doesn't end the list if it has only known items.
 */
function nextPageNumber(last: object, pages: readonly Items[], pageParams: readonly unknown[], pageSize: number) {
  const page = pageParams.at(-1);
  const isFirstTime = shiftOf(last) === 0 && pageParams.indexOf(page) === pageParams.length - 1;
  return isFirstTime && addsNothing(pages) ? undefined : Number(page) + 1 - Math.ceil(shiftOf(last) / pageSize);
}

type ItemsOf<Page> = (page: Page) => Items;

/**
 * Adds to each page how many items the server has sent. Some lists end with a page that is empty or isn't full, and
 * the page may have lost items that are invalid or were deleted since.
 */
const withReceivedCount = <Page extends object, Options extends { queryFn?: unknown }>(
  options: Options,
  itemsOf: ItemsOf<Page>,
): Options => ({
  ...options,
  queryFn: async (context: QueryFunctionContext) => {
    const page = await (options.queryFn as QueryFunction<Page>)(context);
    return { ...page, received: receivedLength(itemsOf(page)) };
  },
});

const countOf = <Page extends object>(page: Page & { received?: number }, itemsOf: ItemsOf<Page>): number =>
  page.received ?? itemsOf(page).length;

/** Query options of lists that the server sends page by page. Getters for the same reason as in `QO`. */
export const QOI = {
  get ChatHistory() {
    const itemsOf = ({ data }: PostV1UserHistoryResponse) => data.history;
    return infiniteQueryOptions({
      ...withReceivedCount(postV1UserHistoryInfiniteOptions({ body: { limit: CHATS_PER_PAGE, page: 1 } }), itemsOf),
      initialPageParam: 1,
      getNextPageParam: (last, pages, _page, pageParams) =>
        countOf(last, itemsOf) === 0 ? undefined : nextPageNumber(last, pages.map(itemsOf), pageParams, CHATS_PER_PAGE),
      select: withoutRepeatedChats,
      staleTime: MINUTE,
    });
  },
  ProjectChats(projectId: string | undefined, tab: ProjectChatTab) {
    const options = postV2ProjectsHistoryIdInfiniteOptions({
      path: { id: projectId ?? "" },
      body: { limit: ITEMS_PER_PAGE, offset: 0, tab },
    });
    return infiniteQueryOptions({
      ...options,
      queryFn: projectId ? options.queryFn : skipToken,
      initialPageParam: 0,
      getNextPageParam: (last, pages) => {
        const { pagination } = last.data;
        const isEnd = !pagination.hasMore || addsNothing(pages.map(({ data }) => data.threads));
        return isEnd ? undefined : pagination.offset + pagination.limit - shiftOf(last);
      },
      select: threadsOf,
      staleTime: 5 * MINUTE,
    });
  },
  Projects({ filter = "ALL", searchQuery }: { filter?: ProjectFilter; searchQuery?: string } = {}) {
    const query = { filter, limit: ITEMS_PER_PAGE, page: 1, ...(searchQuery && { searchQuery }) };
    const itemsOf = ({ data }: GetV2ProjectsResponse) => data.projects;
    return infiniteQueryOptions({
      ...withReceivedCount(getV2ProjectsInfiniteOptions({ query }), itemsOf),
      initialPageParam: 1,
      getNextPageParam: (last, pages, _page, pageParams) =>
        countOf(last, itemsOf) < ITEMS_PER_PAGE
          ? undefined
          : nextPageNumber(last, pages.map(itemsOf), pageParams, ITEMS_PER_PAGE),
      placeholderData: keepPreviousData,
      select: projectsOf,
      staleTime: 10 * MINUTE,
    });
  },
  get SharedChats() {
    return infiniteQueryOptions({
      queryKey: ["sharedChats"],
      // With `data` and `id`, as in the responses of the other lists.
      queryFn: async ({ pageParam }) => {
        const { hasMore, history } = await getSharedChatsPage(pageParam);
        return { data: { hasMore, history: history.map((chat) => ({ ...chat, id: chat.chatId ?? "" })) } };
      },
      initialPageParam: 1,
      getNextPageParam: (last, pages, _page, pageParams) => {
        const chats = pages.map(({ data }) => data.history);
        return last.data.hasMore ? nextPageNumber(last, chats, pageParams, SHARED_LINKS_PER_PAGE) : undefined;
      },
      select: payloadsOf<SharedChatPage>,
      staleTime: MINUTE,
    });
  },
  get SharedCrafts() {
    return infiniteQueryOptions({
      ...getV1UserCraftsManageInfiniteOptions({ query: { limit: String(SHARED_LINKS_PER_PAGE), page: "1" } }),
      initialPageParam: "1",
      getNextPageParam: (last, pages, _page, pageParams) => {
        const crafts = pages.map(({ data }) => data.crafts);
        return last.data.pagination.hasNextPage
          ? nextPageNumber(last, crafts, pageParams, SHARED_LINKS_PER_PAGE)?.toString()
          : undefined;
      },
      select: payloadsOf<GetV1UserCraftsManageResponse["data"]>,
      staleTime: MINUTE,
    });
  },
  get VaultItems() {
    const itemsOf = ({ data }: PostV1UserVaultListResponse) => data.attachments;
    return infiniteQueryOptions({
      ...withReceivedCount(postV1UserVaultListInfiniteOptions({ body: { limit: ITEMS_PER_PAGE, offset: 0 } }), itemsOf),
      initialPageParam: 0,
      getNextPageParam: (last, pages) => {
        const loaded = pages.reduce((sum, page) => sum + countOf(page, itemsOf) - shiftOf(page), 0);
        const isEnd = loaded >= last.data.total - shiftOf(last) || countOf(last, itemsOf) < ITEMS_PER_PAGE;
        return isEnd || addsNothing(pages.map(itemsOf)) ? undefined : loaded;
      },
      select: vaultOf,
      staleTime: 10 * MINUTE,
    });
  },
};

const payloadsOf = <Payload>({ pages, pageParams }: InfiniteData<{ data: Payload }>): InfiniteData<Payload> => ({
  pages: pages.map(({ data }) => data),
  pageParams,
});

function withoutRepeatedChats(list: InfiniteData<PostV1UserHistoryResponse>) {
  const isNew = uniqueById();
  const { pages, pageParams } = payloadsOf(list);
  return { pages: pages.map((page) => ({ ...page, history: page.history.filter(isNew) })), pageParams };
}

const threadsOf = ({ pages }: InfiniteData<PostV2ProjectsHistoryIdResponse>) => ({
  counts: pages[0]?.data.counts,
  threads: pages.flatMap(({ data }) => data.threads).filter(uniqueById()),
});

const projectsOf = ({ pages }: InfiniteData<GetV2ProjectsResponse>) =>
  pages.flatMap(({ data }) => data.projects).filter(uniqueById());

const vaultOf = ({ pages }: InfiniteData<PostV1UserVaultListResponse>) => ({
  attachments: pages.flatMap(({ data }) => data.attachments).filter(uniqueById()),
  storageInfo: pages[0]?.data.storageInfo,
  total: pages[0]?.data.total,
});
