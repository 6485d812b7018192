import { useEffect, useRef, useState } from "react";

const PAUSE_MS = 450;

/**
 * Keeps the list from scrolling to its end for a moment. Otherwise a view that the user opens near the end would move
 * up under the finger while it grows.
 */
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
