export type { TextKey, TextValues } from "./catalogue";
export { deviceLanguage, interfaceLanguageForLocale } from "./device-language";
export {
  chosenLanguage,
  i18n,
  interfaceLanguage,
  setAppLanguage,
  t,
  useInterfaceLanguage,
  useLocalized,
  useText,
  type Translate,
} from "./i18n";
export { INTERFACE_LANGUAGES, LANGUAGE_NAMES, type InterfaceLanguage } from "./languages";
export { RichText } from "./rich-text";
