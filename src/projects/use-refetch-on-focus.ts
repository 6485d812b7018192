import { useQueryClient, type QueryKey } from "@tanstack/react-query";
import { useIsFocused } from "expo-router";
import { useEffect, useEffectEvent } from "react";

import { refreshLists } from "@/api/loaded-lists";

/**
 * Loads what others may have changed again each time the screen comes into view. What is known shows meanwhile, and
 * entries that are not on screen wait until they are.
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
