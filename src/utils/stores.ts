import type { MMKV } from "react-native-mmkv";
import { safeParse, type GenericSchema } from "valibot";
// eslint-disable-next-line no-restricted-syntax
import { create, type StateCreator, type StoreApi, type UseBoundStore } from "zustand";
import { createJSONStorage, persist } from "zustand/middleware";

import { accountStorage, forgetOldValues, keepValue, preferences, unsentStorage, wipe } from "./storage";

type Definition<State> = StateCreator<State, [], []>;

/** What of a store survives a restart. */
type StoreRecord<State> = {
  name: string;
  /** For an account's store: whether it holds what exists on this device alone. See `resetAccountStores`. */
  isUnsent?: boolean;
  /** Each field with what it has to be (a stored one that is not counts as absent), or false when a start forgets it. */
  kept: { [Field in ValueOf<State>]-?: GenericSchema<unknown, State[Field]> | false };
};

/** Actions are no values. */
type ValueOf<State> = {
  [Field in keyof State]-?: State[Field] extends (...input: never) => unknown ? never : Field;
}[keyof State];

type Define<State> = (definition: Definition<State>, record?: StoreRecord<State>) => UseBoundStore<StoreApi<State>>;

/** A store of the device, which outlives the account. */
export const deviceStore =
  <State extends object>(): Define<State> =>
  (definition, record) =>
    create<State>()(record ? persisted(definition, record, preferences) : definition);

/**
 * A store of whoever is signed in: after each sign-out it is as it was at the start.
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

/** Another value for each sign-in: what began under one account must not end under the next. */
export const currentAccount = (): object => account;

/** The outcome of work, for the account that began it: after the sign-out nothing that waits for it goes on. */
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
 * Leaves nothing of the account behind, in memory or on the device. A session that ended without its user's doing
 * keeps what is unsent, which would be lost otherwise.
 */
export function resetAccountStores({ keepsUnsent = false } = {}): void {
  account = {};
  for (const reset of signOutResets) reset();
  wipe(accountStorage);
  if (keepsUnsent) return;
  for (const reset of unsentResets) reset();
  wipe(unsentStorage);
  // Such as the name and address of a sign-up.
  forgetOldValues(preferences);
}

/** Makes a store's definition persistent. Its record is read before the store's creation returns. */
function persisted<State extends object>(
  definition: Definition<State>,
  { name, kept }: StoreRecord<State>,
  values: MMKV,
): Definition<State> {
  const schemas = Object.entries(kept).filter(([, schema]) => schema) as [keyof State, GenericSchema][];
  const partialize = (state: State) =>
    Object.fromEntries(schemas.map(([field]) => [field, state[field]])) as Partial<State>;
  const merge = (record: unknown, state: State): State => {
    const stored = Object(record) as Partial<Record<keyof State, unknown>>;
    const merged = { ...state };
    for (const [field, schema] of schemas) {
      const { success, output } = safeParse(schema, stored[field]);
      if (field in stored && success) merged[field] = output as State[keyof State];
    }
    return merged;
  };
  const storage = createJSONStorage<unknown>(() => ({
    getItem: (key) => values.getString(key) ?? null,
    setItem: (key, value) => keepValue(values, key, value),
    removeItem: (key) => void values.remove(key),
  }));
  return persist(definition, { name, version: 1, partialize, merge, storage }) as Definition<State>;
}
