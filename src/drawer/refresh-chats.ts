import { onlineManager, useQueryClient } from "@tanstack/react-query";
import { useState } from "react";

import { startHistoryAnew } from "@/api/mutations";

/** Pulling the list of chats down starts again from the first page. */
export function useRefreshChats() {
  const client = useQueryClient();
  const [refreshing, setRefreshing] = useState(false);

  async function refresh() {
    if (!onlineManager.isOnline()) return;
    setRefreshing(true);
    await startHistoryAnew(client);
    setRefreshing(false);
  }
  return { refreshing, onRefresh: () => void refresh() };
}
