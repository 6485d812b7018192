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
  // A screen keeps its own list up to date, and there all loaded pages would come again.
  const isOnScreen = ({ queryKey }: { queryKey: QueryKey }) => client.getQueryCache().find({ queryKey })?.isActive();
  if (!isOnScreen(QOI.Projects())) void client.prefetchInfiniteQuery(QOI.Projects());
  void client.prefetchQuery(QO.ProjectInvitations);
  if (!isOnScreen(QOI.VaultItems)) void client.prefetchInfiniteQuery(QOI.VaultItems);
  for (const chatId of chatsAtHand(client)) void client.prefetchQuery(QO.ChatHistoryById(chatId));
}

/** A list that failed at the start would stay empty. */
const hasNothingToShow = ({ state }: Query) => state.status === "error" && state.data === undefined;

/** The chats that the drawer shows first. */
function chatsAtHand(client: QueryClient): string[] {
  const pinned = client.getQueryData(QO.PinnedChats.queryKey)?.data.pinnedChatHistory ?? [];
  const history = client.getQueryData(QOI.ChatHistory.queryKey)?.pages.flatMap(({ data }) => data.history) ?? [];
  return [...new Set([...pinned, ...history].map(({ id }) => id))].slice(0, PREFETCH_CHAT_LIMIT);
}
