import { useQueryClient, type QueryKey } from "@tanstack/react-query";
import { useIsFocused } from "expo-router";
import { useEffect, useEffectEvent } from "react";

import { refreshLists } from "@/api/cached-lists";

/**
 * Refetches these queries each time the screen gets the focus, since other users may have changed their data. Cached
 * data shows meanwhile. Queries that no screen uses are refetched when one does.
 */
export function useRefetchOnFocus(...queryKeys: readonly QueryKey[]): void {
  const client = useQueryClient();
  const isFocused = useIsFocused();
  const refresh = useEffectEvent(() => {
    for (const queryKey of queryKeys) refreshLists(client, queryKey);
  });
  useEffect(() => {
    if (isFocused) refresh();
  }, [isFocused]);
}
