import { useInfiniteQuery, useQuery } from "@tanstack/react-query";
import { useEffect, useState } from "react";

import { QOI } from "@/api/paged-queries";
import { QO } from "@/api/queries";
import type { ChatHistoryItem } from "@/api/records";
import type { ListQuery } from "@/design/lists/paged-list";

/** Shorter words are looked for among the loaded chats only. */
const SHORTEST_SEARCH = 2;
const TYPING_PAUSE_MS = 300;

export type ChatSearch = {
  chats: readonly ChatHistoryItem[];
  /** What brings them. */
  query: ListQuery & { error: unknown };
};

/** The words once the user has stopped typing for a moment. */
function usePaused(words: string): string {
  const [paused, setPaused] = useState(words);
  useEffect(() => {
    const timer = setTimeout(() => setPaused(words), TYPING_PAUSE_MS);
    return () => clearTimeout(timer);
  }, [words]);
  return paused;
}

/** The chats that match what was typed: the loaded ones at once, from two characters on those that the service finds. */
export function useChatSearch(query: string): ChatSearch {
  const words = query.trim();
  const searched = usePaused(words);
  const recent = useInfiniteQuery(QOI.ChatHistory);
  const search = useQuery(QO.ChatSearch(searched.length >= SHORTEST_SEARCH ? searched : ""));

  if (words.length >= SHORTEST_SEARCH) {
    const isTyping = searched.toLowerCase() !== words.toLowerCase();
    return { chats: search.data ?? [], query: isTyping ? { ...search, isPending: true, isPaused: false } : search };
  }
  const chats = recent.data?.pages.flatMap(({ history }) => history) ?? [];
  const wanted = words.toLowerCase();
  return { chats: chats.filter(({ title }) => (title ?? "").toLowerCase().includes(wanted)), query: recent };
}
