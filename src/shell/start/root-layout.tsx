import { useEffect } from "react";

import { AuthProvider } from "@/api/session";
import { SystemBars } from "@/design/theme/system-bars";
import { chosenLanguage, deviceLanguage, i18n, useInterfaceLanguage } from "@/i18n";
import { restartOnNewDensity } from "@/platform/device/display-density";
import { useDeviceLocales } from "@/platform/device/locales";
import { setPageLanguage } from "@/platform/pages/page-language";
import { analytics } from "@/utils/analytics";

import { DeviceProviders } from "./device-providers";
import { SplashGate } from "./gate";
import { QueryProvider } from "./query-provider";

export { ErrorBoundary } from "./failure";

// Has to run before the first screen is reported.
analytics.start();
restartOnNewDensity();

/** Makes Back lead to the home screen when a link has opened the app. */
export const unstable_settings = { anchor: "index" };

export function RootLayout() {
  useInterfaceLanguageSync();
  return (
    <DeviceProviders>
      <SystemBars />
      <QueryProvider>
        <AuthProvider>
          <SplashGate />
        </AuthProvider>
      </QueryProvider>
    </DeviceProviders>
  );
}

/** The interface is in the device's language until the user has chosen another. */
function useInterfaceLanguageSync(): void {
  const preferred = deviceLanguage(useDeviceLocales());
  const language = useInterfaceLanguage();
  useEffect(() => {
    if (!chosenLanguage() && i18n.language !== preferred) i18n.changeLanguage(preferred);
  }, [preferred]);
  useEffect(() => setPageLanguage(language), [language]);
}
