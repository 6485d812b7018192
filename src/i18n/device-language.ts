import type { DeviceLocale } from "@/platform/device/locales";

import { isInterfaceLanguage, type InterfaceLanguage } from "./languages";

/** Old codes that some devices still report, and the codes that the app uses. */
const OTHER_CODES: Readonly<Record<string, string>> = { no: "nb", tl: "fil", in: "id" };
const TRADITIONAL_CHINESE_REGIONS = ["TW", "HK", "MO"];

/** The interface language for a device's locale, or undefined if the app isn't translated into it. */
export function interfaceLanguageForLocale(locale: DeviceLocale): InterfaceLanguage | undefined {
  const code = codeOf(locale);
  return isInterfaceLanguage(code) ? code : undefined;
}

function codeOf({ languageCode, languageTag, regionCode }: DeviceLocale): string {
  if (languageCode !== "zh") return OTHER_CODES[languageCode ?? ""] ?? languageCode ?? "";
  const isTraditional = languageTag.includes("Hant") || TRADITIONAL_CHINESE_REGIONS.includes(regionCode ?? "");
  return isTraditional ? "zh-Hant" : "zh-CN";
}

/** The first of the device's languages into which the app is translated, else English. */
export function deviceLanguage(locales: readonly DeviceLocale[]): InterfaceLanguage {
  for (const locale of locales) {
    const language = interfaceLanguageForLocale(locale);
    if (language) return language;
  }
  return "en";
}
