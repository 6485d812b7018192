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

/** The language that the user has chosen. Undefined as long as the app uses the device's language. */
export function chosenLanguage(): InterfaceLanguage | undefined {
  const code = preferences.getString(CHOICE_KEY);
  return code && isInterfaceLanguage(code) ? code : undefined;
}

// Set while this module loads, so that the first text on screen is already in the right language.
let language = chosenLanguage() ?? deviceLanguage(deviceLocales());
setCrashKey("locale", language);

const listeners = new Set<() => void>();

/** The current language of the interface. */
export const i18n = {
  /** Also the locale by which numbers and dates are shown. */
  get language(): InterfaceLanguage {
    return language;
  },

  changeLanguage(next: InterfaceLanguage): void {
    language = next;
    setCrashKey("locale", next);
    for (const listener of listeners) listener();
  },

  /** Calls the listener after each change of language. Returns a function that unsubscribes it. */
  subscribe(listener: () => void): () => void {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};

/** The text for a key, for code outside views. Views need `useText`, or their texts would keep the old language. */
export const t: Translate = (key, ...[values]) => findText(resources, language, key, values as TextValues | undefined);

/** `t` for views, which are rendered again when the language changes. */
export const useText = (): Translate => useLocalized(t);

type Formatter = (...details: never[]) => unknown;
const formattersOf = new Map<InterfaceLanguage, WeakMap<Formatter, Formatter>>();

/**
 * For views: a function whose result depends on the language, `const format = useLocalized(formatStorage)`. The React
 * Compiler reuses results while their inputs stay the same, so each language gets a different function object.
 */
export function useLocalized<Make extends Formatter>(make: Make): Make {
  return formatterFor(useInterfaceLanguage(), make);
}

function formatterFor<Make extends Formatter>(into: InterfaceLanguage, make: Make): Make {
  const known = formattersOf.get(into) ?? new WeakMap<Formatter, Formatter>();
  formattersOf.set(into, known);
  const copy = known.get(make) ?? ((...details) => make(...details));
  known.set(make, copy);
  return copy as Make;
}

export const useInterfaceLanguage = (): InterfaceLanguage =>
  useSyncExternalStore(i18n.subscribe, interfaceLanguage, interfaceLanguage);

export const interfaceLanguage = (): InterfaceLanguage => language;

/** Sets the language that the user has chosen. It is kept after a sign-out, and if the device's language changes. */
export function setAppLanguage(choice: InterfaceLanguage): void {
  tryToStore(preferences, CHOICE_KEY, choice);
  i18n.changeLanguage(choice);
  analytics.track({ name: "language_switch", parameters: { language: choice } });
}
