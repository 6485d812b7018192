import { onlineManager, useQueryClient } from "@tanstack/react-query";
import { useState } from "react";

import { QOI } from "@/api/paged-queries";

/** Pulling the list of chats down starts again from the first page; the others load by scrolling. */
export function useRefreshChats() {
  const client = useQueryClient();
  const [refreshing, setRefreshing] = useState(false);

  async function refresh() {
    if (!onlineManager.isOnline()) return;
    setRefreshing(true);
    const { queryKey } = QOI.ChatHistory;
    client.setQueryData(
      queryKey,
      (list) => list && { pages: list.pages.slice(0, 1), pageParams: list.pageParams.slice(0, 1) },
    );
    await client.refetchQueries({ queryKey, exact: true });
    setRefreshing(false);
  }
  return { refreshing, onRefresh: () => void refresh() };
}
