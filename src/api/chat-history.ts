import type { QueryClient } from "@tanstack/react-query";

import { onlyFirstPage, shiftOf } from "./cached-lists";
import { QOI } from "./paged-queries";
import { QO } from "./queries";

/** Drops all pages of the chat history but the first. The others load again when the user scrolls. */
function dropOlderChats(client: QueryClient): void {
  const { queryKey } = QOI.ChatHistory;
  const { pages = [] } = client.getQueryData(queryKey) ?? {};
  for (const { id, title } of pages.slice(1).flatMap(({ data }) => data.history)) {
    const entry = QO.ChatTitle(id).queryKey;
    if (client.getQueryState(entry)) client.setQueryData(entry, title);
  }
  client.setQueryData(queryKey, onlyFirstPage, { updatedAt: client.getQueryState(queryKey)?.dataUpdatedAt });
}

/** Loads the first page of the chat history again, and drops the others. */
export async function reloadChatHistory(client: QueryClient): Promise<void> {
  dropOlderChats(client);
  await client.refetchQueries({ queryKey: QOI.ChatHistory.queryKey, exact: true });
}

/**
 * Drops all pages of the history but the first, when no screen shows them any more. Returns whether there were others.
 */
export function trimChatHistory(client: QueryClient): boolean {
  const { queryKey } = QOI.ChatHistory;
  const { pages = [] } = client.getQueryData(queryKey) ?? {};
  if (pages.length <= 1) return false;
  // If chats were added or deleted since, the next page no longer begins where the first ends. A running request would
  // bring the dropped pages back; loading the list again cancels it.
  const needsReload = pages.some((page) => shiftOf(page) !== 0) || client.isFetching({ queryKey, exact: true }) > 0;
  if (needsReload) void reloadChatHistory(client);
  else dropOlderChats(client);
  return true;
}
