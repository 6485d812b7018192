import { createContext, useContext, useState } from "react";

/** What is known of the views in the rows of a conversation, by the place of each. */
export type RowStates = {
  /** What was kept for a place; else the given value, which is kept from now on. */
  read: (place: string, initial: unknown) => unknown;
  write: (place: string, value: unknown) => void;
};

export function createRowStates(): RowStates {
  const known = new Map<string, unknown>();
  return {
    read: (place, initial) => {
      if (!known.has(place)) known.set(place, initial);
      return known.get(place);
    },
    write: (place, value) => void known.set(place, value),
  };
}

const Context = createContext<RowStates>({ read: (_place, initial) => initial, write: () => {} });

export const RowStatesProvider = Context.Provider;

/**
 * `useState` for what is drawn in a row of the conversation: rows that are far out of sight are taken away, and come
 * back as they were, as does a chat that the reader has left. The place is a name that no other view of the
 * conversation has.
 */
export function useRowState<Value>(place: string, initial: Value): [Value, (next: Value) => void] {
  const memory = useContext(Context);
  const [value, setValue] = useState(() => memory.read(place, initial) as Value);
  return [
    value,
    (next) => {
      memory.write(place, next);
      setValue(next);
    },
  ];
}
