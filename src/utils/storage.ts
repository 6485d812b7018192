import { createMMKV, type MMKV } from "react-native-mmkv";

/** What outlives every account: settings of the device and the chosen interface language. */
export const preferences = createMMKV({ id: "preferences" });

/** What belongs to whoever is signed in. */
export const accountStorage = createMMKV({ id: "account" });

/** What the signed-in user has on this device alone, such as drafts. */
export const unsentStorage = createMMKV({ id: "unsent" });

/** What the server has said. */
export const queryStorage = createMMKV({ id: "query-cache" });

/** On a full device only the copy is lost: what called for it, such as typing, goes on. */
export function keepValue(storage: Pick<MMKV, "set">, key: string, value: string): void {
  try {
    storage.set(key, value);
  } catch (error) {
    console.warn("A value could not be stored", key, error);
  }
}

/** The part of a storage's file that stays when it is cleared has at most this size. */
const FIRST_PAGE = 16_384;

/** Empties a storage and its file, where removed values stay readable until others are written over them. */
export function wipe(storage: Pick<MMKV, "set" | "clearAll">): void {
  storage.clearAll();
  keepValue(storage, "filler", " ".repeat(FIRST_PAGE));
  storage.clearAll();
}

/** Writes a storage anew, without the values that were removed or replaced. */
export function forgetOldValues(storage: MMKV): void {
  const values = storage.getAllKeys().map((key) => [key, storage.getString(key)] as const);
  wipe(storage);
  for (const [key, value] of values) if (value !== undefined) keepValue(storage, key, value);
}
