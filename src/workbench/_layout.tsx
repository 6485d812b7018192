import { Slot } from "expo-router";
import { SafeAreaProvider } from "react-native-safe-area-context";

import { DeviceProviders } from "@/shell/start/device-providers";

/** An app of its own in which views are looked at and measured without a service. */
export default function Workbench() {
  return (
    <SafeAreaProvider>
      <DeviceProviders>
        <Slot />
      </DeviceProviders>
    </SafeAreaProvider>
  );
}
