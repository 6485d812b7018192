import type { StateCreator } from "zustand";
import { createJSONStorage, persist } from "zustand/middleware";

import { keepPreference, preferences } from "./storage";

const ACCOUNT_PREFIX = "account.";

export type PersistedStoreOptions<State> = {
  name: string;
  /** "account" state is emptied when the user signs out; "device" state stays. */
  scope: "device" | "account";
  /** A stored record of another version is ignored. */
  version: number;
  /** Picks the fields that survive a restart. */
  partialize: (state: State) => Partial<State>;
};

const storage = createJSONStorage<unknown>(() => ({
  getItem: (key) => preferences.getString(key) ?? null,
  setItem: keepPreference,
  removeItem: (key) => void preferences.remove(key),
}));

const signOutResets = new Set<() => void>();

/** Runs `reset` at every sign-out, after those that were added before it. */
export function resetOnSignOut(reset: () => void): void {
  signOutResets.add(reset);
}

/** Leaves nothing of the account behind, in memory or on the device. */
export function resetAccountStores(): void {
  for (const reset of signOutResets) reset();
  for (const key of preferences.getAllKeys()) if (key.startsWith(ACCOUNT_PREFIX)) preferences.remove(key);
}

/**
 * Makes a store's definition persistent. Its record is read before the store's creation returns:
 * `create<Drawer>()(persisted((set) => ({ ... }), { name: "drawer", scope: "account", ... }))`
 */
export function persisted<State>(
  definition: StateCreator<NoInfer<State>, [], []>,
  { name, scope, version, partialize }: PersistedStoreOptions<NoInfer<State>>,
): StateCreator<State, [], []> {
  const key = scope === "account" ? ACCOUNT_PREFIX + name : name;
  const stored = persist(definition, { name: key, version, partialize, storage }) as StateCreator<State, [], []>;
  return (set, get, store) => {
    if (scope === "account") resetOnSignOut(() => store.setState(partialize(store.getInitialState())));
    return stored(set, get, store);
  };
}
