import { focusManager, onlineManager, QueryClient, QueryClientProvider, type Query } from "@tanstack/react-query";
import { addNetworkStateListener, getNetworkStateAsync, type NetworkState } from "expo-network";
import { useEffect, useState, type ReactNode } from "react";

import { SessionExpiredError, TimeoutError } from "@/api/errors";
import { hasManyPages, refreshLongLists, trimHiddenLists } from "@/api/cached-lists";
import { deleteAfterLatePrompts } from "@/api/mutations";
import { watchAppInFront } from "@/platform/device/app-in-front";
import { logger, setCrashKey } from "@/utils/logger";
import { QUERY_MAX_AGE_MS, restoreQueries, storeQueries } from "@/utils/stored-queries";

const STALE_TIME_MS = 60 * 1000;
const CLOCK_CHECK_MS = 60 * 1000;

onlineManager.setEventListener((setOnline) => {
  const follow = ({ isConnected }: NetworkState) => {
    if (isConnected === undefined) return;
    setOnline(isConnected);
    setCrashKey("network", isConnected ? "online" : "offline");
  };
  // If reading fails, the state is unknown until it changes.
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

const hasOnePage = (query: Query) => !hasManyPages(query);

function createQueryClient() {
  const client = new QueryClient({
    defaultOptions: {
      queries: {
        gcTime: QUERY_MAX_AGE_MS,
        staleTime: STALE_TIME_MS,
        // A list with more pages would load all of them again. `refreshLongLists` refreshes those.
        refetchOnMount: hasOnePage,
        refetchOnWindowFocus: hasOnePage,
        refetchOnReconnect: hasOnePage,
        retry: (failures, error) =>
          failures < 1 && !(error instanceof SessionExpiredError || error instanceof TimeoutError),
      },
    },
  });
  restoreQueries(client);
  trimHiddenLists(client);
  return client;
}

/** If the device's clock is set back, data loaded before that would count as fresh for too long. This reloads them. */
function refetchFutureData(client: QueryClient): () => void {
  const isFromFuture = ({ state }: Query) => state.dataUpdatedAt > Date.now();
  const timer = setInterval(() => void client.invalidateQueries({ predicate: isFromFuture }), CLOCK_CHECK_MS);
  return () => clearInterval(timer);
}

/** The query cache, which is stored on the device for the next start. */
export function QueryProvider({ children }: { children: ReactNode }) {
  const [client] = useState(createQueryClient);
  useEffect(() => storeQueries(client), [client]);
  useEffect(() => refreshLongLists(client), [client]);
  useEffect(() => refetchFutureData(client), [client]);
  useEffect(() => deleteAfterLatePrompts(client), [client]);
  return <QueryClientProvider client={client}>{children}</QueryClientProvider>;
}
