import { useSyncExternalStore } from "react";

import { deviceLocales } from "@/platform/locales";
import { analytics } from "@/utils/analytics";
import { setCrashKey } from "@/utils/logger";
import { preferences } from "@/utils/storage";

import type { TextKey, TextValues, ValuesFor } from "./catalogue";
import { deviceLanguage } from "./device-language";
import { findText } from "./find-text";
import { isInterfaceLanguage, resources, type InterfaceLanguage } from "./languages";

const CHOICE_KEY = "app-language";

export type Translate = <Key extends TextKey>(key: Key, ...values: ValuesFor<Key>) => string;

/** The language that the user picked, if ever. Until then the interface follows the device. */
export function chosenLanguage(): InterfaceLanguage | undefined {
  const code = preferences.getString(CHOICE_KEY);
  return code && isInterfaceLanguage(code) ? code : undefined;
}

// Settled while the program loads, so that the first text drawn is already in the right language.
let language = chosenLanguage() ?? deviceLanguage(deviceLocales());
setCrashKey("locale", language);

const listeners = new Set<() => void>();

/** The texts of the interface in its current language. */
export const i18n = {
  /** Also the locale by which numbers and dates are shown. */
  get language(): InterfaceLanguage {
    return language;
  },

  /** Complete when it returns: every catalogue is in memory. */
  changeLanguage(next: InterfaceLanguage): void {
    language = next;
    setCrashKey("locale", next);
    for (const listener of listeners) listener();
  },

  /** Tells every change of language; returns how to stop. */
  subscribe(listener: () => void): () => void {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};

/** For texts made outside views. They stay as they were made when the language changes; views take `useText`. */
export const t: Translate = (key, ...values) => translator(language)(key, ...values);

/** One function a language: a view's texts are drawn anew because its function is another. */
const translators = new Map<InterfaceLanguage, Translate>();

function translator(into: InterfaceLanguage): Translate {
  const known = translators.get(into);
  if (known) return known;
  const translate: Translate = (key, ...[values]) => findText(resources, into, key, values as TextValues | undefined);
  translators.set(into, translate);
  return translate;
}

/** `t` for a view, which is drawn again when the language changes. */
export const useText = (): Translate => translator(useInterfaceLanguage());

export const useInterfaceLanguage = (): InterfaceLanguage =>
  useSyncExternalStore(i18n.subscribe, interfaceLanguage, interfaceLanguage);

export const interfaceLanguage = (): InterfaceLanguage => language;

/** The user's own choice: it outlives sign-outs and the device's settings. */
export function setAppLanguage(choice: InterfaceLanguage): void {
  preferences.set(CHOICE_KEY, choice);
  i18n.changeLanguage(choice);
  analytics.track({ name: "language_switch", parameters: { language: choice } });
}
