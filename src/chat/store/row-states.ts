import { createContext, useContext, useState } from "react";

/** The state of the views in a conversation's rows, by key. */
export type RowStates = {
  /** Returns the stored value, or stores and returns the initial one. */
  read: (key: string, initial: unknown) => unknown;
  write: (key: string, value: unknown) => void;
};

export function createRowStates(): RowStates {
  const values = new Map<string, unknown>();
  return {
    read: (key, initial) => {
      if (!values.has(key)) values.set(key, initial);
      return values.get(key);
    },
    write: (key, value) => void values.set(key, value),
  };
}

const Context = createContext<RowStates>({ read: (_key, initial) => initial, write: () => {} });

export const RowStatesProvider = Context.Provider;

/**
 * `useState` for views in a row of the conversation. Rows far off screen are unmounted, and so is a chat that the user
 * leaves: this restores the state when they are mounted again. The key must be unique in the conversation.
 */
export function useRowState<Value>(key: string, initial: Value): [Value, (next: Value) => void] {
  const states = useContext(Context);
  const [value, setValue] = useState(() => states.read(key, initial) as Value);
  return [
    value,
    (next) => {
      states.write(key, next);
      setValue(next);
    },
  ];
}
