import { AuthProvider } from "@/api/session";
import { analytics } from "@/utils/analytics";

import { DeviceProviders } from "./device-providers";
import { useInterfaceLanguageSync } from "./language-sync";
import { QueryProvider } from "./query-provider";
import { SplashGate } from "./splash-gate";

export { ErrorBoundary } from "./render-failure";

// Before the first screen is named.
analytics.start();

/** Puts the home screen beneath whatever address the app is opened with. */
export const unstable_settings = { anchor: "index" };

export function RootLayout() {
  useInterfaceLanguageSync();
  return (
    <DeviceProviders>
      <QueryProvider>
        <AuthProvider>
          <SplashGate />
        </AuthProvider>
      </QueryProvider>
    </DeviceProviders>
  );
}
