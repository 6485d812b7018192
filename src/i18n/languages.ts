import type { TextCatalogue } from "./catalogue";
import { bg } from "./bg";
import { cs } from "./cs";
import { da } from "./da";
import { de } from "./de";
import { en } from "./en";
import { es } from "./es";
import { fi } from "./fi";
import { fil } from "./fil";
import { fr } from "./fr";
import { hi } from "./hi";
import { hu } from "./hu";
import { id } from "./id";
import { it } from "./it";
import { ja } from "./ja";
import { ko } from "./ko";
import { nb } from "./nb";
import { nl } from "./nl";
import { pl } from "./pl";
import { pt } from "./pt";
import { ro } from "./ro";
import { ru } from "./ru";
import { sv } from "./sv";
import { th } from "./th";
import { tr } from "./tr";
import { uk } from "./uk";
import { vi } from "./vi";
import { zhCN } from "./zh-CN";
import { zhHant } from "./zh-Hant";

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

/**
 * The catalogues of all languages. To add a language, add its catalogue beside this file, its name above and a getter
 * here. With getters, the module of a language only runs when its first text is needed, so the app starts faster.
 */
export const resources: Readonly<Record<InterfaceLanguage, TextCatalogue>> = {
  get bg() {
    return bg;
  },
  get cs() {
    return cs;
  },
  get da() {
    return da;
  },
  get de() {
    return de;
  },
  get en() {
    return en;
  },
  get es() {
    return es;
  },
  get fi() {
    return fi;
  },
  get fil() {
    return fil;
  },
  get fr() {
    return fr;
  },
  get hi() {
    return hi;
  },
  get hu() {
    return hu;
  },
  get id() {
    return id;
  },
  get it() {
    return it;
  },
  get ja() {
    return ja;
  },
  get ko() {
    return ko;
  },
  get nb() {
    return nb;
  },
  get nl() {
    return nl;
  },
  get pl() {
    return pl;
  },
  get pt() {
    return pt;
  },
  get ro() {
    return ro;
  },
  get ru() {
    return ru;
  },
  get sv() {
    return sv;
  },
  get th() {
    return th;
  },
  get tr() {
    return tr;
  },
  get uk() {
    return uk;
  },
  get vi() {
    return vi;
  },
  get "zh-CN"() {
    return zhCN;
  },
  get "zh-Hant"() {
    return zhHant;
  },
};

/** In the order of the language list in the settings. */
export const INTERFACE_LANGUAGES = Object.keys(resources) as InterfaceLanguage[];

export function isInterfaceLanguage(code: string): code is InterfaceLanguage {
  return Object.hasOwn(resources, code);
}
