import { useState } from "react";

const isSame = <Entry>(one: readonly Entry[], other: readonly Entry[]) =>
  one.length === other.length && one.every((entry, index) => entry === other[index]);

/** The same list for as long as its entries stay the same, so that what depends on it isn't drawn again. */
export function useSteadyList<Entry>(list: readonly Entry[]): readonly Entry[] {
  const [steady, setSteady] = useState(list);
  if (isSame(steady, list)) return steady;
  setSteady(list);
  return list;
}
