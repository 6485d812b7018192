import { onlineManager, useInfiniteQuery, useQueryClient } from "@tanstack/react-query";
import { useState } from "react";

import { QOI } from "@/api/paged-queries";

/** The user's chats as far as they are loaded, for lists that load on at their end. */
export function useChatPages() {
  const client = useQueryClient();
  const { data, hasNextPage, isFetchingNextPage, isFetchNextPageError, fetchNextPage, refetch } = useInfiniteQuery(
    QOI.ChatHistory,
  );
  const [isRefreshing, setRefreshing] = useState(false);

  return {
    pages: data?.pages.map(({ history }) => history) ?? [],
    isRefreshing,
    isLoadingMore: isFetchingNextPage,
    /** There is more to load, and the last attempt to do so didn't fail. */
    canLoadMore: hasNextPage && !isFetchingNextPage && !isFetchNextPageError,
    loadMore: () => {
      if (hasNextPage && !isFetchingNextPage) void fetchNextPage();
    },
    /** Starts again from the first page; the others load by scrolling. */
    refresh: async () => {
      if (!onlineManager.isOnline()) return;
      setRefreshing(true);
      client.setQueryData(
        QOI.ChatHistory.queryKey,
        (list) => list && { pages: list.pages.slice(0, 1), pageParams: list.pageParams.slice(0, 1) },
      );
      await refetch();
      setRefreshing(false);
    },
  };
}
