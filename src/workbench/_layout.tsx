import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { Slot } from "expo-router";
import { SafeAreaProvider } from "react-native-safe-area-context";

import { DeviceProviders } from "@/shell/start/device-providers";

/** Views read what the cache holds, and ask nobody for more. */
const withoutService = new QueryClient({ defaultOptions: { queries: { enabled: false } } });

/** An app of its own in which views are looked at and measured without a service. */
export default function Workbench() {
  return (
    <SafeAreaProvider>
      <DeviceProviders>
        <QueryClientProvider client={withoutService}>
          <Slot />
        </QueryClientProvider>
      </DeviceProviders>
    </SafeAreaProvider>
  );
}
