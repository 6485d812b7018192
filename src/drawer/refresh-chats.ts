import { onlineManager, useQueryClient } from "@tanstack/react-query";
import { useState } from "react";

import { reloadChatHistory } from "@/api/chat-history";
import { QO } from "@/api/queries";

/** Pull to refresh: loads the drawer's lists again, the chat history from its first page. */
export function useRefreshChats() {
  const client = useQueryClient();
  const [refreshing, setRefreshing] = useState(false);

  async function refresh() {
    if (!onlineManager.isOnline()) return;
    setRefreshing(true);
    const others = [QO.PinnedChats, QO.ChatFolders];
    await Promise.all([
      reloadChatHistory(client),
      ...others.map(({ queryKey }) => client.invalidateQueries({ queryKey, exact: true })),
    ]);
    setRefreshing(false);
  }
  return { refreshing, onRefresh: () => void refresh() };
}
