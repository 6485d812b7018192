import { useEffect, useRef, useState } from "react";

/** The rows of a chat that opens count as settled when none has changed its height for so long. */
const QUIET_MS = 160;
/** Nobody waits longer than this, whatever still changes. */
const LONGEST_MS = 900;

export type Reveal = {
  isRevealed: boolean;
  /** To be told whenever a row changes its height. */
  onRowChange: () => void;
};

/** Keeps a chat that opens with messages out of sight until it lies at its end and its rows have settled. */
export function useReveal(hasMessages: boolean, isLoading: boolean): Reveal {
  const [isRevealed, setRevealed] = useState(!hasMessages && !isLoading);
  const quiet = useRef<ReturnType<typeof setTimeout>>(undefined);
  if (!isRevealed && !hasMessages && !isLoading) setRevealed(true);

  useEffect(() => {
    if (isRevealed || !hasMessages) return;
    const longest = setTimeout(() => setRevealed(true), LONGEST_MS);
    return () => {
      clearTimeout(longest);
      clearTimeout(quiet.current);
    };
  }, [isRevealed, hasMessages]);

  function onRowChange() {
    if (isRevealed) return;
    clearTimeout(quiet.current);
    quiet.current = setTimeout(() => setRevealed(true), QUIET_MS);
  }

  return { isRevealed, onRowChange };
}
