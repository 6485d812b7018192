import type { TextCatalogue } from "./catalogue";
import { en } from "./en";

/** Each language's name in the language itself. */
export const LANGUAGE_NAMES = {
  bg: "български",
  cs: "čeština",
  da: "dansk",
  de: "Deutsch",
  en: "English",
  es: "español",
  fi: "suomi",
  fil: "Filipino",
  fr: "français",
  hi: "हिन्दी",
  hu: "magyar",
  id: "Bahasa Indonesia",
  it: "italiano",
  ja: "日本語",
  ko: "한국어",
  nb: "norsk",
  nl: "Nederlands",
  pl: "polski",
  pt: "português",
  ro: "română",
  ru: "русский",
  sv: "svenska",
  th: "ไทย",
  tr: "Türkçe",
  uk: "українська",
  vi: "Tiếng Việt",
  "zh-CN": "简体中文",
  "zh-Hant": "繁體中文",
} as const;

export type InterfaceLanguage = keyof typeof LANGUAGE_NAMES;

/** The languages of the interface. Another one is its catalogue beside this file and a line here. */
export const resources: Readonly<Partial<Record<InterfaceLanguage, TextCatalogue>>> = {
  en,
};

/** In the order in which they are offered. */
export const INTERFACE_LANGUAGES = Object.keys(resources) as InterfaceLanguage[];

export function isInterfaceLanguage(code: string): code is InterfaceLanguage {
  return Object.hasOwn(resources, code);
}
