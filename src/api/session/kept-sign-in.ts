import type { Persistence } from "firebase/auth";
import type { MMKV } from "react-native-mmkv";

import { logger } from "@/utils/logger";
import { wipe } from "@/utils/storage";

/**
 * Keeps the signed-in user between runs. At its start the sign-in SDK looks a kept user up over the network before it
 * reports anyone, and drops the user at any refusal. Whom it finds changed in its storage later, by another tab, it
 * takes over as it stands. So the storage seems empty until the SDK has started, and then reports its user as a change.
 */
export function keptSignIn(storage: Pick<MMKV, "getString" | "set" | "clearAll">) {
  /** By the SDK's key; `known` is the text that the SDK has seen or written last. */
  const watched = new Map<string, { listener: () => Promise<void>; known?: string }>();
  let isOpen = false;

  const read = (key: string) => (isOpen ? storage.getString(key) : undefined);
  const note = (key: string, text: string | undefined) => {
    const entry = watched.get(key);
    if (entry) entry.known = text;
  };

  // The SDK asks for a class, and calls these by their names.
  class KeptSignIn implements Persistence {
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
        // A full device ends the sign-in with this run, not at once.
        logger.warn({ error: String(failure) }, "WARN/AUTH/SIGN_IN_NOT_KEPT");
      }
    }
    async _remove(key: string) {
      if (!isOpen) return;
      note(key, undefined);
      // It holds nothing else.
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
    persistence: KeptSignIn as Persistence,
    /** Lets the SDK, once it has started, take over whoever is kept now. */
    async handOver(): Promise<void> {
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
