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

// Before the first screen is named.
analytics.start();
restartOnNewDensity();

/** Puts the home screen beneath whatever address the app is opened with. */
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

/** The interface speaks the device's language for as long as the user has chosen none. */
function useInterfaceLanguageSync(): void {
  const ofDevice = deviceLanguage(useDeviceLocales());
  const language = useInterfaceLanguage();
  useEffect(() => {
    if (!chosenLanguage() && i18n.language !== ofDevice) i18n.changeLanguage(ofDevice);
  }, [ofDevice]);
  useEffect(() => setPageLanguage(language), [language]);
}
