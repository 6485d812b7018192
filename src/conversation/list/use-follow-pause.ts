import { useEffect, useRef, useState } from "react";

const PAUSE_MS = 450;

/** Lets the list rest for a moment while something in it opens and grows. */
export function useFollowPause(onPause: () => void): { isPaused: boolean; holdFollow: () => void } {
  const [isPaused, setPaused] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  function holdFollow() {
    if (!isPaused) onPause();
    clearTimeout(timer.current);
    setPaused(true);
    timer.current = setTimeout(() => setPaused(false), PAUSE_MS);
  }

  return { isPaused, holdFollow };
}
