import { infiniteQueryOptions, keepPreviousData, skipToken, type InfiniteData } from "@tanstack/react-query";

import { firstOfEach } from "@/utils/first-of-each";

import type {
  GetV1UserCraftsManageResponse,
  GetV2ProjectsResponse,
  PostV1UserHistoryResponse,
  PostV1UserVaultListResponse,
  PostV2ProjectsHistoryIdResponse,
} from "./generated/types.gen";
import {
  getV1UserCraftsManageInfiniteOptions,
  getV2ProjectsInfiniteOptions,
  postV1UserHistoryInfiniteOptions,
  postV1UserVaultListInfiniteOptions,
  postV2ProjectsHistoryIdInfiniteOptions,
} from "./operations";
import type { ProjectChatTab, ProjectFilter } from "./records";
import { getSharedChatsPage } from "./sharing";

const MINUTE = 60_000;
const CHATS_PER_PAGE = 15;
const ITEMS_PER_PAGE = 20;

/** The service's long lists, page by page. Made anew at each read, as in `QO`. */
export const QOI = {
  get ChatHistory() {
    return infiniteQueryOptions({
      ...postV1UserHistoryInfiniteOptions({ body: { limit: CHATS_PER_PAGE, page: 1 } }),
      initialPageParam: 1,
      getNextPageParam: (last, pages) => (last.data.history.length > 0 ? pages.length + 1 : undefined),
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
      getNextPageParam: ({ data: { pagination } }) =>
        pagination.hasMore ? pagination.offset + pagination.limit : undefined,
      select: threadsOf,
      staleTime: 5 * MINUTE,
    });
  },
  Projects: ({ filter = "ALL", searchQuery }: { filter?: ProjectFilter; searchQuery?: string } = {}) =>
    infiniteQueryOptions({
      ...getV2ProjectsInfiniteOptions({
        query: { filter, limit: ITEMS_PER_PAGE, page: 1, ...(searchQuery && { searchQuery }) },
      }),
      initialPageParam: 1,
      getNextPageParam: (last, pages) => (last.data.projects.length < ITEMS_PER_PAGE ? undefined : pages.length + 1),
      placeholderData: keepPreviousData,
      select: projectsOf,
      staleTime: 10 * MINUTE,
    }),
  SharedChats: infiniteQueryOptions({
    queryKey: ["sharedChats"],
    queryFn: ({ pageParam }) => getSharedChatsPage(pageParam),
    initialPageParam: 1,
    getNextPageParam: (last, pages) => (last.hasMore ? pages.length + 1 : undefined),
    staleTime: MINUTE,
  }),
  get SharedCrafts() {
    return infiniteQueryOptions({
      ...getV1UserCraftsManageInfiniteOptions({ query: { limit: "10", page: "1" } }),
      initialPageParam: "1",
      getNextPageParam: (last, pages) => (last.data.pagination.hasNextPage ? String(pages.length + 1) : undefined),
      select: payloadsOf<GetV1UserCraftsManageResponse["data"]>,
      staleTime: MINUTE,
    });
  },
  get VaultItems() {
    return infiniteQueryOptions({
      ...postV1UserVaultListInfiniteOptions({ body: { limit: ITEMS_PER_PAGE, offset: 0 } }),
      initialPageParam: 0,
      getNextPageParam: (last, pages) => {
        const loaded = pages.reduce((sum, { data }) => sum + data.attachments.length, 0);
        const isEnd = loaded >= last.data.total || last.data.attachments.length < ITEMS_PER_PAGE;
        return isEnd ? undefined : loaded;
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
  const isNew = firstOfEach();
  const { pages, pageParams } = payloadsOf(list);
  return { pages: pages.map((page) => ({ ...page, history: page.history.filter(isNew) })), pageParams };
}

const threadsOf = ({ pages }: InfiniteData<PostV2ProjectsHistoryIdResponse>) => ({
  counts: pages[0]?.data.counts,
  threads: pages.flatMap(({ data }) => data.threads).filter(firstOfEach()),
});

const projectsOf = ({ pages }: InfiniteData<GetV2ProjectsResponse>) =>
  pages.flatMap(({ data }) => data.projects).filter(firstOfEach());

const vaultOf = ({ pages }: InfiniteData<PostV1UserVaultListResponse>) => ({
  attachments: pages.flatMap(({ data }) => data.attachments).filter(firstOfEach()),
  storageInfo: pages[0]?.data.storageInfo,
  total: pages[0]?.data.total,
});
