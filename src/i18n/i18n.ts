import { useSyncExternalStore } from "react";

import { deviceLocales } from "@/platform/device/locales";
import { analytics } from "@/utils/analytics";
import { setCrashKey } from "@/utils/logger";
import { tryToStore, preferences } from "@/utils/storage";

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

  /** Complete when it returns: every catalogue is in the program. */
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

/** For texts made outside views, which stay as they were made when the language changes. Views take `useText`. */
export const t: Translate = (key, ...[values]) => findText(resources, language, key, values as TextValues | undefined);

/** `t` for a view, which is drawn again when the language changes. */
export const useText = (): Translate => useLocalized(t);

type TextMaker = (...details: never[]) => unknown;
const copies = new Map<InterfaceLanguage, WeakMap<TextMaker, TextMaker>>();

/**
 * Any function that makes texts or writes numbers and dates, for a view:
 * `const storage = useLocalized(formatStorage)`. What a view computes is kept for as long as nothing in it
 * changes, so each language gets a function of its own.
 */
export function useLocalized<Make extends TextMaker>(make: Make): Make {
  return copyFor(useInterfaceLanguage(), make);
}

function copyFor<Make extends TextMaker>(into: InterfaceLanguage, make: Make): Make {
  const known = copies.get(into) ?? new WeakMap<TextMaker, TextMaker>();
  copies.set(into, known);
  const copy = known.get(make) ?? ((...details) => make(...details));
  known.set(make, copy);
  return copy as Make;
}

export const useInterfaceLanguage = (): InterfaceLanguage =>
  useSyncExternalStore(i18n.subscribe, interfaceLanguage, interfaceLanguage);

export const interfaceLanguage = (): InterfaceLanguage => language;

/** The user's own choice: it outlives sign-outs and the device's settings. */
export function setAppLanguage(choice: InterfaceLanguage): void {
  tryToStore(preferences, CHOICE_KEY, choice);
  i18n.changeLanguage(choice);
  analytics.track({ name: "language_switch", parameters: { language: choice } });
}
