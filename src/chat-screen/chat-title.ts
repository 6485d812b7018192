import { useInfiniteQuery, useQuery } from "@tanstack/react-query";

import { usePendingChanges } from "@/api/chat-changes";
import { QOI } from "@/api/paged-queries";
import { QO } from "@/api/queries";

/** The chat's title from the loaded lists, or from when one of them still had the chat. */
export function useChatTitle(chatId: string | undefined, projectId: string | undefined): string | undefined {
  const { data: history } = useInfiniteQuery(QOI.ChatHistory);
  const { data: project } = useInfiniteQuery(QOI.ProjectChats(projectId, "MY_THREADS"));
  const { data: droppedTitle } = useQuery(QO.ChatTitle(chatId));
  const renaming = usePendingChanges().findLast(({ type, id }) => type === "rename" && id === chatId);
  if (renaming?.type === "rename") return renaming.name;
  const chats = projectId === undefined ? history?.pages.flatMap((page) => page.history) : project?.threads;
  return chats?.find(({ id }) => id === chatId)?.title || droppedTitle || undefined;
}
