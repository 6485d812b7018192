/*
 * Writes the language to the `lang` attribute of the root element, replacing the previous one.
 */
import type * as device from "./page-language";

export const setPageLanguage: typeof device.setPageLanguage = (language) => {
  document.documentElement.lang = language;
};
