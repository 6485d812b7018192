import { useQuery } from "@tanstack/react-query";
import { useEffect, useState } from "react";

import { QO } from "@/api/queries";
import type { ChatHistoryItem } from "@/api/records";

import { useChatPages } from "./chat-pages";

const TYPING_PAUSE_MS = 300;
/** Shorter texts are looked for in the loaded titles alone. */
const SHORTEST_QUERY = 2;

export type ChatSearch = {
  chats: readonly ChatHistoryItem[];
  isLoading: boolean;
  isLoadingMore: boolean;
  hasFailed: boolean;
  retry: () => void;
  loadMore?: () => void;
};

/** The chats that fit what is being typed. */
export function useChatSearch(text: string): ChatSearch {
  const wanted = text.trim().toLowerCase();
  const query = useSettled(text.trim());
  const history = useChatPages();
  const answer = useQuery(QO.ChatSearch(query.length >= SHORTEST_QUERY ? query : undefined));

  if (wanted.length >= SHORTEST_QUERY) {
    return {
      chats: answer.data ?? [],
      isLoading: (answer.isPending && !answer.isPaused) || query.toLowerCase() !== wanted,
      isLoadingMore: false,
      hasFailed: answer.isError || answer.isPaused,
      retry: () => void answer.refetch(),
    };
  }
  return {
    chats: history.pages.flat().filter(({ title }) => title.toLowerCase().includes(wanted)),
    isLoading: history.isLoading,
    isLoadingMore: history.isLoadingMore,
    hasFailed: history.hasFailed,
    retry: history.reload,
    loadMore: history.loadMore,
  };
}

/** The text once its user has paused. */
function useSettled(text: string): string {
  const [settled, setSettled] = useState(text);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(text), TYPING_PAUSE_MS);
    return () => clearTimeout(timer);
  }, [text]);
  return settled;
}
