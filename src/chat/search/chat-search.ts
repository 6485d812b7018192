import { useInfiniteQuery, useQuery, useQueryClient } from "@tanstack/react-query";
import { useEffect } from "react";

import { useWithChanges } from "@/api/chat-changes";
import { trimChatHistory } from "@/api/chat-history";
import { QOI } from "@/api/paged-queries";
import { QO } from "@/api/queries";
import type { ChatHistoryItem } from "@/api/records";
import type { ListQuery } from "@/design/lists/paged-list";
import { foldCase } from "@/utils/fold-case";
import { useDebounced } from "@/utils/use-debounced";

/** Shorter texts are only searched for in the chats that are already loaded. */
const SHORTEST_SEARCH = 2;

export type ChatSearch = {
  chats: readonly ChatHistoryItem[];
  /** The query that loads them. */
  query: ListQuery & { error: unknown };
};

/** Searches the loaded chats for the typed text, and from two characters on all chats on the server. */
export function useChatSearch(query: string): ChatSearch {
  const searchText = query.trim();
  const searched = useDebounced(searchText);
  const recent = useInfiniteQuery(useWithChanges(QOI.ChatHistory));
  const client = useQueryClient();
  useEffect(() => () => void trimChatHistory(client), [client]);
  const search = useQuery(useWithChanges(QO.ChatSearch(searched.length >= SHORTEST_SEARCH ? searched : "")));

  if (searchText.length >= SHORTEST_SEARCH) {
    const isTyping = searched.toLowerCase() !== searchText.toLowerCase();
    return { chats: search.data ?? [], query: isTyping ? { ...search, isPending: true, isPaused: false } : search };
  }
  const chats = recent.data?.pages.flatMap(({ history }) => history) ?? [];
  const foldedText = foldCase(searchText);
  return { chats: chats.filter(({ title }) => foldCase(title ?? "").includes(foldedText)), query: recent };
}
