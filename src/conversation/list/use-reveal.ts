import { useEffect, useRef, useState } from "react";

import { areFormulasWaiting } from "@/markdown/formulas/formula-queue";

/** The rows count as laid out when none has changed its height for this long. */
const QUIET_MS = 160;
/** The chat is shown after this time even if rows still change. */
const MAX_WAIT_MS = 900;

export type Reveal = {
  isRevealed: boolean;
  /** Call it whenever a row changes its height. */
  onRowChange: () => void;
};

/** Hides a saved chat until its rows have their final heights. Otherwise they would jump while it opens. */
export function useReveal(hasMessages: boolean, isLoading: boolean): Reveal {
  const [isRevealed, setRevealed] = useState(!hasMessages && !isLoading);
  const quiet = useRef<ReturnType<typeof setTimeout>>(undefined);
  if (!isRevealed && !hasMessages && !isLoading) setRevealed(true);

  useEffect(() => {
    if (isRevealed || !hasMessages) return;
    const longest = setTimeout(() => setRevealed(true), MAX_WAIT_MS);
    return () => {
      clearTimeout(longest);
      clearTimeout(quiet.current);
    };
  }, [isRevealed, hasMessages]);

  function onRowChange() {
    if (isRevealed) return;
    const revealWhenDrawn = () => {
      if (areFormulasWaiting()) quiet.current = setTimeout(revealWhenDrawn, QUIET_MS);
      else setRevealed(true);
    };
    clearTimeout(quiet.current);
    quiet.current = setTimeout(revealWhenDrawn, QUIET_MS);
  }

  return { isRevealed, onRowChange };
}
