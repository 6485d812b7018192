import { useEffect } from "react";

import { chosenLanguage, deviceLanguage, i18n } from "@/i18n";
import { useDeviceLocales } from "@/platform/locales";

/** The interface speaks the device's language for as long as the user has chosen none. */
export function useInterfaceLanguageSync(): void {
  const language = deviceLanguage(useDeviceLocales());
  useEffect(() => {
    if (!chosenLanguage() && i18n.language !== language) i18n.changeLanguage(language);
  }, [language]);
}
