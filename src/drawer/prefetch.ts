import { useQueryClient, type Query, type QueryClient, type QueryKey } from "@tanstack/react-query";
import { useEffect } from "react";

import { QOI } from "@/api/paged-queries";
import { QO } from "@/api/queries";
import { useDrawer } from "@/design/panels/drawer-state";

const PREFETCH_CHAT_LIMIT = 8;

/** Loads what the user is likely to open next, at each opening of the drawer. */
export function useDrawerPrefetch(): void {
  const client = useQueryClient();
  useEffect(
    () =>
      useDrawer.subscribe((drawer, before) => {
        if (drawer.isOpen && !before.isOpen) prefetchFromDrawer(client);
      }),
    [client],
  );
}

export function prefetchFromDrawer(client: QueryClient): void {
  void client.refetchQueries({ type: "active", predicate: hasNothingToShow });
  // A list on screen is refreshed by its screen; fetching it here would load all of its pages again.
  const isOnScreen = ({ queryKey }: { queryKey: QueryKey }) => client.getQueryCache().find({ queryKey })?.isActive();
  if (!isOnScreen(QOI.Projects())) void client.prefetchInfiniteQuery(QOI.Projects());
  void client.prefetchQuery(QO.ProjectInvitations);
  if (!isOnScreen(QOI.VaultItems)) void client.prefetchInfiniteQuery(QOI.VaultItems);
  for (const chatId of topChats(client)) void client.prefetchQuery(QO.ChatHistoryById(chatId));
}

/** Nothing else tries a list again that failed when the app started. */
const hasNothingToShow = ({ state }: Query) => state.status === "error" && state.data === undefined;

/** The chats at the top of the drawer. */
function topChats(client: QueryClient): string[] {
  const pinned = client.getQueryData(QO.PinnedChats.queryKey)?.data.pinnedChatHistory ?? [];
  const history = client.getQueryData(QOI.ChatHistory.queryKey)?.pages.flatMap(({ data }) => data.history) ?? [];
  return [...new Set([...pinned, ...history].map(({ id }) => id))].slice(0, PREFETCH_CHAT_LIMIT);
}
