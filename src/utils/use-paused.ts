import { useEffect, useState } from "react";

const TYPING_PAUSE_MS = 300;

/** The words once the user has stopped typing for a moment. */
export function usePaused(words: string): string {
  const [paused, setPaused] = useState(words);
  useEffect(() => {
    const timer = setTimeout(() => setPaused(words), TYPING_PAUSE_MS);
    return () => clearTimeout(timer);
  }, [words]);
  return paused;
}
