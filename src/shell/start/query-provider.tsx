import { focusManager, onlineManager, QueryClient, QueryClientProvider, type Query } from "@tanstack/react-query";
import { addNetworkStateListener, getNetworkStateAsync, type NetworkState } from "expo-network";
import { useEffect, useState, type ReactNode } from "react";

import { SessionExpiredError, TimeoutError } from "@/api/errors";
import { trimHiddenLists } from "@/api/cached-lists";
import { watchForDeletedChats } from "@/api/mutations";
import { watchAppInFront } from "@/platform/device/app-in-front";
import { logger, setCrashKey } from "@/utils/logger";
import { QUERY_MAX_AGE_MS, restoreQueries, storeQueries } from "@/utils/stored-queries";

const FRESH_MS = 60 * 1000;
const CLOCK_CHECKED_EVERY_MS = 60 * 1000;

onlineManager.setEventListener((setOnline) => {
  const follow = ({ isConnected }: NetworkState) => {
    if (isConnected === undefined) return;
    setOnline(isConnected);
    setCrashKey("network", isConnected ? "online" : "offline");
  };
  // When the first read fails, the first change tells.
  getNetworkStateAsync().then(follow, () => undefined);
  const subscription = addNetworkStateListener(follow);
  return () => subscription.remove();
});

focusManager.setEventListener((setFocused) =>
  watchAppInFront((isInFront) => {
    setFocused(isInFront);
    logger.info({}, isInFront ? "INFO/APP/FOREGROUND" : "INFO/APP/BACKGROUND");
  }),
);

function createQueryClient() {
  const client = new QueryClient({
    defaultOptions: {
      queries: {
        gcTime: QUERY_MAX_AGE_MS,
        staleTime: FRESH_MS,
        retry: (failures, error) =>
          failures < 1 && !(error instanceof SessionExpiredError || error instanceof TimeoutError),
      },
    },
  });
  restoreQueries(client);
  // Before all else that watches what comes in.
  watchForDeletedChats(client);
  trimHiddenLists(client);
  return client;
}

/** What was loaded before the device's clock was set back would count as fresh until the time that it bears. */
function watchClock(client: QueryClient): () => void {
  const isFromFuture = ({ state }: Query) => state.dataUpdatedAt > Date.now();
  const timer = setInterval(() => void client.invalidateQueries({ predicate: isFromFuture }), CLOCK_CHECKED_EVERY_MS);
  return () => clearInterval(timer);
}

/** Server data, with a copy on the device that the next start begins with. */
export function QueryProvider({ children }: { children: ReactNode }) {
  const [client] = useState(createQueryClient);
  useEffect(() => storeQueries(client), [client]);
  useEffect(() => watchClock(client), [client]);
  return <QueryClientProvider client={client}>{children}</QueryClientProvider>;
}
