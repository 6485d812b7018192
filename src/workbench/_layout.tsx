import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { Slot } from "expo-router";
import { SafeAreaProvider } from "react-native-safe-area-context";

import { DeviceProviders } from "@/shell/start/device-providers";

/** There is no server here, so queries never send a request. */
const queryClient = new QueryClient({ defaultOptions: { queries: { enabled: false } } });

/** An app of its own, to look at views and measure them without a server. */
export default function Workbench() {
  return (
    <SafeAreaProvider>
      <DeviceProviders>
        <QueryClientProvider client={queryClient}>
          <Slot />
        </QueryClientProvider>
      </DeviceProviders>
    </SafeAreaProvider>
  );
}
