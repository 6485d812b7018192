import { useEffect, useState } from "react";

const TYPING_PAUSE_MS = 300;

/** The text once the user has stopped typing for a moment, so that a search isn't sent at each key. */
export function useDebounced(text: string): string {
  const [debounced, setDebounced] = useState(text);
  useEffect(() => {
    const timer = setTimeout(() => setDebounced(text), TYPING_PAUSE_MS);
    return () => clearTimeout(timer);
  }, [text]);
  return debounced;
}
