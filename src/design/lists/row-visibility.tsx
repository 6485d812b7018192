import { useViewabilityAmount, type ViewAmountToken } from "@legendapp/list/react-native";
import { createContext, useContext, useState, useSyncExternalStore, type ReactNode } from "react";

/** How much of a row is on screen, from 0 to 1. */
type Visibility = {
  share: () => number;
  subscribe: (onChange: () => void) => () => void;
  report: (token: Pick<ViewAmountToken, "size" | "sizeVisible">) => void;
};

function createVisibility(): Visibility {
  const listeners = new Set<() => void>();
  let share = 0;
  return {
    share: () => share,
    subscribe: (onChange) => {
      listeners.add(onChange);
      return () => void listeners.delete(onChange);
    },
    report: ({ size, sizeVisible }) => {
      // A row that has left the screen is reported with less than nothing.
      const next = size > 0 ? Math.max(0, sizeVisible / size) : 0;
      if (next === share) return;
      share = next;
      listeners.forEach((listener) => listener());
    },
  };
}

const Context = createContext<Visibility>(createVisibility());

/** Stands around each row of a list that has a `viewabilityConfig`. */
export function RowVisibility({ children }: { children: ReactNode }) {
  const [visibility] = useState(createVisibility);
  useViewabilityAmount(visibility.report);
  return <Context.Provider value={visibility}>{children}</Context.Provider>;
}

/**
 * Whether the row around this view is on screen: any part of it, or at least the given share, from 0 to 1. Draws again
 * only when the answer changes. Outside a list nothing is.
 */
export function useRowInView(leastShare = 0): boolean {
  const { share, subscribe } = useContext(Context);
  return useSyncExternalStore(subscribe, () => share() > 0 && share() >= leastShare);
}
