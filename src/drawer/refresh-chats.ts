import { onlineManager, useQueryClient } from "@tanstack/react-query";
import { useState } from "react";

import { startHistoryAnew } from "@/api/mutations";
import { QO } from "@/api/queries";

/** Pulling the drawer down loads all that it shows again, the chats from their first page. */
export function useRefreshChats() {
  const client = useQueryClient();
  const [refreshing, setRefreshing] = useState(false);

  async function refresh() {
    if (!onlineManager.isOnline()) return;
    setRefreshing(true);
    const others = [QO.PinnedChats, QO.ChatFolders];
    await Promise.all([
      startHistoryAnew(client),
      ...others.map(({ queryKey }) => client.invalidateQueries({ queryKey, exact: true })),
    ]);
    setRefreshing(false);
  }
  return { refreshing, onRefresh: () => void refresh() };
}
