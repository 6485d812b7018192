import { useSyncExternalStore } from "react";

const MINUTE = 60_000;

const listeners = new Set<() => void>();
let now = Date.now();
let ticking: ReturnType<typeof setInterval> | undefined;

function tick() {
  now = Date.now();
  listeners.forEach((listener) => listener());
}

function subscribe(onTick: () => void): () => void {
  if (listeners.size === 0) ticking = setInterval(tick, MINUTE);
  listeners.add(onTick);
  return () => {
    listeners.delete(onTick);
    if (listeners.size === 0) clearInterval(ticking);
  };
}

/** Without listeners there are no ticks, so `now` may be old. */
function read(): number {
  if (Date.now() - now >= MINUTE) now = Date.now();
  return now;
}

/**
 * The current time, updated every minute, for texts such as "5 minutes ago". Pass it on to the functions that need it:
 * the React Compiler would keep the first result of a function that reads the clock itself.
 */
export const useNow = (): number => useSyncExternalStore(subscribe, read);

/** 65 seconds are "1:05". */
export const formatSeconds = (seconds: number): string =>
  `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;
