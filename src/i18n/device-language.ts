import type { DeviceLocale } from "@/platform/device/locales";

import { isInterfaceLanguage, type InterfaceLanguage } from "./languages";

/** Codes that devices still report for languages that go by another here. */
const OTHER_CODES: Readonly<Record<string, string>> = { no: "nb", tl: "fil", in: "id" };
const TRADITIONAL_CHINESE_REGIONS = ["TW", "HK", "MO"];

/** The interface language that a device's locale stands for, when the interface has it. */
export function interfaceLanguageForLocale(locale: DeviceLocale): InterfaceLanguage | undefined {
  const code = codeOf(locale);
  return isInterfaceLanguage(code) ? code : undefined;
}

function codeOf({ languageCode, languageTag, regionCode }: DeviceLocale): string {
  if (languageCode !== "zh") return OTHER_CODES[languageCode ?? ""] ?? languageCode ?? "";
  const isTraditional = languageTag.includes("Hant") || TRADITIONAL_CHINESE_REGIONS.includes(regionCode ?? "");
  return isTraditional ? "zh-Hant" : "zh-CN";
}

/** The first of the device's languages that the interface has. */
export function deviceLanguage(locales: readonly DeviceLocale[]): InterfaceLanguage {
  for (const locale of locales) {
    const language = interfaceLanguageForLocale(locale);
    if (language) return language;
  }
  return "en";
}
