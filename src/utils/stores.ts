import type { MMKV } from "react-native-mmkv";
import { safeParse, type GenericSchema } from "valibot";
// eslint-disable-next-line no-restricted-syntax
import { create, type StateCreator, type StoreApi, type UseBoundStore } from "zustand";
import { createJSONStorage, persist } from "zustand/middleware";

import { accountStorage, compactStorage, tryToStore, preferences, unsentStorage, wipe } from "./storage";

type Definition<State> = StateCreator<State, [], []>;

/** Which fields of a store survive a restart, and where they are stored. */
type StoreRecord<State> = {
  name: string;
  /** For an account's store: it holds data that the server doesn't have. See `resetAccountStores`. */
  isUnsent?: boolean;
  /** Each field's schema, or false for a field that isn't stored. A stored value that doesn't match it is ignored. */
  kept: { [Field in FieldOf<State>]-?: GenericSchema<unknown, State[Field]> | false };
};

/** The names of a state's fields, without its actions. */
type FieldOf<State> = {
  [Field in keyof State]-?: State[Field] extends (...input: never) => unknown ? never : Field;
}[keyof State];

type Define<State> = (definition: Definition<State>, record?: StoreRecord<State>) => UseBoundStore<StoreApi<State>>;

/** A store that stays as it is at a sign-out. */
export const deviceStore =
  <State extends object>(): Define<State> =>
  (definition, record) =>
    create<State>()(record ? persisted(definition, record, preferences) : definition);

/**
 * A store that belongs to the signed-in user: each sign-out sets it back to its initial state.
 * `accountStore<Shelf>()((set) => ({ ... }), { name: "shelf", kept: { width: v.number() } })`
 */
export const accountStore =
  <State extends object>(): Define<State> =>
  (definition, record) => {
    const storage = record?.isUnsent ? unsentStorage : accountStorage;
    const store = create<State>()(record ? persisted(definition, record, storage) : definition);
    const reset = () => store.setState(store.getInitialState(), true);
    (record?.isUnsent ? unsentResets : signOutResets).add(reset);
    return store;
  };

const signOutResets = new Set<() => void>();
const unsentResets = new Set<() => void>();
let account = {};

/**
 * Identifies the current sign-in: another object after each sign-out. Compare it before and after a wait, so that work
 * begun for one user doesn't end up with the next.
 */
export const currentAccount = (): object => account;

/** The result of work. After a sign-out it never settles, so that code waiting for it doesn't act for the next user. */
export async function untilSignOut<Result>(work: Result | Promise<Result>): Promise<Result> {
  const owner = account;
  try {
    return await work;
  } finally {
    if (account !== owner) await new Promise(() => {});
  }
}

/** Runs `reset` at every sign-out, after those that were added before it. */
export function resetOnSignOut(reset: () => void): void {
  signOutResets.add(reset);
}

/**
 * Removes the account's data from memory and from the device. `keepsUnsent` is for a session that expired: its user
 * would lose drafts and prompts that the server doesn't have.
 */
export function resetAccountStores({ keepsUnsent = false } = {}): void {
  account = {};
  for (const reset of signOutResets) reset();
  wipe(accountStorage);
  if (keepsUnsent) return;
  for (const reset of unsentResets) reset();
  wipe(unsentStorage);
  // Their file may still hold removed values of this user, such as the name and address of a sign-up.
  compactStorage(preferences);
}

/** Makes a store's definition persistent. What is stored is read while the store is created. */
function persisted<State extends object>(
  definition: Definition<State>,
  { name, kept }: StoreRecord<State>,
  values: MMKV,
): Definition<State> {
  const schemas = Object.entries(kept).filter(([, schema]) => schema) as [keyof State, GenericSchema][];
  const partialize = (state: State) =>
    Object.fromEntries(schemas.map(([field]) => [field, state[field]])) as Partial<State>;
  const merge = (persistedState: unknown, state: State): State => {
    const stored = Object(persistedState) as Partial<Record<keyof State, unknown>>;
    const merged = { ...state };
    for (const [field, schema] of schemas) {
      const { success, output } = safeParse(schema, stored[field]);
      if (field in stored && success) merged[field] = output as State[keyof State];
    }
    return merged;
  };
  const storage = createJSONStorage<unknown>(() => ({
    getItem: (key) => values.getString(key) ?? null,
    setItem: (key, value) => tryToStore(values, key, value),
    removeItem: (key) => void values.remove(key),
  }));
  return persist(definition, { name, version: 1, partialize, merge, storage }) as Definition<State>;
}
