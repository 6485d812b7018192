import { useInfiniteQuery, useQuery, useQueryClient } from "@tanstack/react-query";
import { useEffect } from "react";

import { trimChatHistory } from "@/api/mutations";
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
  /** What brings them. */
  query: ListQuery & { error: unknown };
};

/** The chats that match what was typed: the loaded ones at once, from two characters on those that the service finds. */
export function useChatSearch(query: string): ChatSearch {
  const words = query.trim();
  const searched = useDebounced(words);
  const recent = useInfiniteQuery(QOI.ChatHistory);
  const client = useQueryClient();
  useEffect(() => () => void trimChatHistory(client), [client]);
  const search = useQuery(QO.ChatSearch(searched.length >= SHORTEST_SEARCH ? searched : ""));

  if (words.length >= SHORTEST_SEARCH) {
    const isTyping = searched.toLowerCase() !== words.toLowerCase();
    return { chats: search.data ?? [], query: isTyping ? { ...search, isPending: true, isPaused: false } : search };
  }
  const chats = recent.data?.pages.flatMap(({ history }) => history) ?? [];
  const wanted = foldCase(words);
  return { chats: chats.filter(({ title }) => foldCase(title ?? "").includes(wanted)), query: recent };
}
