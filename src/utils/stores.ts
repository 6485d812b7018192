// eslint-disable-next-line no-restricted-syntax
import { create, type StateCreator, type StoreApi, type UseBoundStore } from "zustand";

import { resetOnSignOut } from "./persisted";

type Define<State> = (definition: StateCreator<State, [], []>) => UseBoundStore<StoreApi<State>>;

/** A store of whoever is signed in: after each sign-out it is as it was at the start. */
export const accountStore =
  <State>(): Define<State> =>
  (definition) => {
    const store = create<State>()(definition);
    resetOnSignOut(() => store.setState(store.getInitialState(), true));
    return store;
  };

/** A store of the device, which outlives the account. */
export const deviceStore = <State>(): Define<State> => create<State>();
