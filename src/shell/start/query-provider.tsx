import { focusManager, onlineManager, QueryClient } from "@tanstack/react-query";
import { PersistQueryClientProvider } from "@tanstack/react-query-persist-client";
import { addNetworkStateListener, getNetworkStateAsync, type NetworkState } from "expo-network";
import { useState, type ReactNode } from "react";

import { SessionExpiredError, TimeoutError } from "@/api/errors";
import { watchAppInFront } from "@/platform/app-in-front";
import { APP_VERSION_WITH_BUILD } from "@/platform/settings";
import { logger, setCrashKey } from "@/utils/logger";
import { queryPersister } from "@/utils/storage";

const KEPT_MS = 7 * 24 * 60 * 60 * 1000;
const FRESH_MS = 60 * 1000;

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

const createQueryClient = () =>
  new QueryClient({
    defaultOptions: {
      queries: {
        gcTime: KEPT_MS,
        staleTime: FRESH_MS,
        retry: (failures, error) =>
          failures < 1 && !(error instanceof SessionExpiredError || error instanceof TimeoutError),
      },
    },
  });

const persistOptions = {
  persister: queryPersister,
  maxAge: KEPT_MS,
  buster: APP_VERSION_WITH_BUILD,
  dehydrateOptions: {
    shouldDehydrateQuery: (query: { state: { data: unknown } }) => query.state.data !== undefined,
    shouldDehydrateMutation: () => false,
  },
};

/** Server data, with a copy on the device that the next start begins with. */
export function QueryProvider({ children }: { children: ReactNode }) {
  const [client] = useState(createQueryClient);
  return (
    <PersistQueryClientProvider client={client} persistOptions={persistOptions}>
      {children}
    </PersistQueryClientProvider>
  );
}
