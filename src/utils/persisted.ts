import { safeParse, type GenericSchema } from "valibot";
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
  /** The fields that survive a restart, each with what it has to be: a stored one that is not counts as absent. */
  kept: { [Field in keyof State]?: GenericSchema<unknown, State[Field]> };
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

let account = {};

/** Another value for each sign-in: what began under one account must not end under the next. */
export const currentAccount = (): object => account;

/** Leaves nothing of the account behind, in memory or on the device. */
export function resetAccountStores(): void {
  account = {};
  for (const reset of signOutResets) reset();
  for (const key of preferences.getAllKeys()) if (key.startsWith(ACCOUNT_PREFIX)) preferences.remove(key);
}

/**
 * Makes a store's definition persistent. Its record is read before the store's creation returns:
 * `create<Shelf>()(persisted((set) => ({ ... }), { name: "shelf", scope: "account", version: 1, kept: { width: v.number() } }))`
 */
export function persisted<State extends object>(
  definition: StateCreator<NoInfer<State>, [], []>,
  { name, scope, version, kept }: PersistedStoreOptions<NoInfer<State>>,
): StateCreator<State, [], []> {
  const key = scope === "account" ? ACCOUNT_PREFIX + name : name;
  const fields = Object.keys(kept) as (keyof State)[];
  const partialize = (state: State) =>
    Object.fromEntries(fields.map((field) => [field, state[field]])) as Partial<State>;
  const merge = (record: unknown, state: State): State => {
    const stored = Object(record) as Partial<Record<keyof State, unknown>>;
    const merged = { ...state };
    for (const field of fields) {
      const { success, output } = safeParse(kept[field]!, stored[field]);
      if (field in stored && success) merged[field] = output as State[typeof field];
    }
    return merged;
  };
  const options = { name: key, version, partialize, merge, storage };
  const stored = persist(definition, options) as StateCreator<State, [], []>;
  return (set, get, store) => {
    if (scope === "account") resetOnSignOut(() => store.setState(partialize(store.getInitialState())));
    return stored(set, get, store);
  };
}
