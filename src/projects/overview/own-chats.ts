import type { QueryClient } from "@tanstack/react-query";

import { freshQuery } from "@/api/mutations";
import { QOI } from "@/api/paged-queries";

/** The ids of all chats that the user owns in a project, also of those that no list has loaded yet. */
export async function loadOwnChatIds(client: QueryClient, projectId: string): Promise<string[]> {
  const list = await freshQuery(client, QOI.ProjectChats(projectId, "MY_THREADS"));
  const { threads } = await client.infiniteQuery({ ...list, pages: Infinity });
  return threads.filter(({ type }) => type === "OWNED").map(({ id }) => id);
}
