import { createMMKV, type MMKV } from "react-native-mmkv";

/** Stays at a sign-out: settings of the device and the chosen interface language. */
export const preferences = createMMKV({ id: "preferences" });

/** Belongs to the signed-in user and is wiped at the sign-out. */
export const accountStorage = createMMKV({ id: "account" });

/** What the server doesn't have, such as drafts. Kept for the same user when a session expires. */
export const unsentStorage = createMMKV({ id: "unsent" });

/** Responses of the server. */
export const queryStorage = createMMKV({ id: "query-cache" });

/** Writing throws when the device is full. The caller, such as a text field that stores its draft, must go on then. */
export function tryToStore(storage: Pick<MMKV, "set">, key: string, value: string): void {
  try {
    storage.set(key, value);
  } catch (error) {
    console.warn("A value could not be stored", key, error);
  }
}

/** Clearing a storage cuts its file to this size, in bytes, and leaves the old values in it. */
const REMAINING_FILE_SIZE = 16_384;

/** Empties a storage and overwrites its file, where removed values would stay readable. */
export function wipe(storage: Pick<MMKV, "set" | "clearAll">): void {
  storage.clearAll();
  tryToStore(storage, "filler", " ".repeat(REMAINING_FILE_SIZE));
  storage.clearAll();
}

/** Writes a storage again without removed and replaced values, which would stay readable in its file. */
export function compactStorage(storage: MMKV): void {
  const values = storage.getAllKeys().map((key) => [key, storage.getString(key)] as const);
  wipe(storage);
  for (const [key, value] of values) if (value !== undefined) tryToStore(storage, key, value);
}
