import type { Persistence } from "firebase/auth";
import type { MMKV } from "react-native-mmkv";

import { logger } from "@/utils/logger";
import { wipe } from "@/utils/storage";

const userIdIn = (record = "") => /"uid":"(.*?)"/.exec(record)?.[1];

/**
 * Stores the signed-in user for the next start. When the SDK finds a stored user at its start, it first checks them
 * over the network, and signs them out at any error. It accepts a user without a check if the storage changes later, as
 * another tab may do. So this storage seems empty until the SDK has started, and then reports the stored user as such a
 * change.
 */
export function createSignInStorage(storage: Pick<MMKV, "getString" | "set" | "clearAll">) {
  /** The SDK's listeners by key; `known` is the value that the SDK has read or written last. */
  const watched = new Map<string, { listener: () => Promise<void>; known?: string }>();
  let isOpen = false;

  const read = (key: string) => (isOpen ? storage.getString(key) : undefined);
  const note = (key: string, text: string | undefined) => {
    const entry = watched.get(key);
    if (entry) entry.known = text;
  };

  // The SDK needs a class with these names.
  class SignInStorage implements Persistence {
    static readonly type = "LOCAL";
    readonly type = "LOCAL";
    readonly _shouldAllowMigration = false;
    async _isAvailable() {
      return true;
    }
    async _get(key: string): Promise<unknown> {
      const text = read(key);
      note(key, text);
      return text === undefined ? null : JSON.parse(text);
    }
    async _set(key: string, value: unknown) {
      isOpen = true;
      const text = JSON.stringify(value);
      try {
        storage.set(key, text);
        note(key, text);
      } catch (failure) {
        // On a full device the user stays signed in until the app ends.
        logger.warn({ error: String(failure) }, "WARN/AUTH/SIGN_IN_NOT_KEPT");
      }
    }
    async _remove(key: string) {
      if (!isOpen) return;
      note(key, undefined);
      // The storage contains nothing but the user.
      wipe(storage);
    }
    _addListener(key: string, listener: () => Promise<void>) {
      watched.set(key, { listener });
    }
    _removeListener(key: string) {
      watched.delete(key);
    }
  }

  return {
    persistence: SignInStorage as Persistence,
    /** Whether another tab has signed the user out, or somebody else in. */
    isUserReplaced: (): boolean => [...watched].some(([key, { known }]) => userIdIn(read(key)) !== userIdIn(known)),
    /** Call it once the SDK has started: signs in the stored user. */
    async signInStoredUser(): Promise<void> {
      isOpen = true;
      for (const [key, { listener, known }] of watched) {
        if (read(key) === known) continue;
        try {
          await listener();
        } catch (failure) {
          logger.warn({ error: String(failure) }, "WARN/AUTH/KEPT_SIGN_IN_NOT_TAKEN_OVER");
        }
      }
    },
  };
}
