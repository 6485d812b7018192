import { type InterfaceLanguage, interfaceLanguageForLocale } from "@/i18n";
import type { DeviceLocale } from "@/platform/device/locales";

const SPEECH_LANGUAGES: Readonly<Record<InterfaceLanguage, string>> = {
  bg: "bg-BG",
  cs: "cs-CZ",
  da: "da-DK",
  de: "de-DE",
  en: "en-US",
  es: "es-ES",
  fi: "fi-FI",
  fil: "fil-PH",
  fr: "fr-FR",
  hi: "hi-IN",
  hu: "hu-HU",
  id: "id-ID",
  it: "it-IT",
  ja: "ja-JP",
  ko: "ko-KR",
  nb: "nb-NO",
  nl: "nl-NL",
  pl: "pl-PL",
  pt: "pt-BR",
  ro: "ro-RO",
  ru: "ru-RU",
  sv: "sv-SE",
  th: "th-TH",
  tr: "tr-TR",
  uk: "uk-UA",
  vi: "vi-VN",
  "zh-CN": "zh-CN",
  "zh-Hant": "zh-TW",
};

/** The language tag for speech recognition: the app's language, in the region that is set for it on the device. */
export function speechLanguage(language: InterfaceLanguage, locales: readonly DeviceLocale[]): string {
  const tag = SPEECH_LANGUAGES[language];
  const region = locales.find((locale) => interfaceLanguageForLocale(locale) === language)?.languageRegionCode;
  return region ? `${tag.split("-")[0]}-${region}` : tag;
}
