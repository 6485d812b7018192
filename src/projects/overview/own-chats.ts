import type { QueryClient } from "@tanstack/react-query";

import { QOI } from "@/api/paged-queries";

/** All chats of the user in a project, also those that no list has loaded yet. */
export async function loadOwnChatIds(client: QueryClient, projectId: string): Promise<string[]> {
  const list = QOI.ProjectChats(projectId, "MY_THREADS");
  // A request of the list on screen would be joined, and brings only the pages that the list has.
  await client.cancelQueries({ queryKey: list.queryKey, exact: true });
  const { pages } = await client.fetchInfiniteQuery({
    ...list,
    pages: Infinity,
    staleTime: 0,
    // Deleting must fail at once rather than begin when a connection is back.
    networkMode: "always",
  });
  const chats = pages.flatMap(({ data }) => data.threads);
  return chats.filter(({ type }) => type === "OWNED").map(({ id }) => id);
}
