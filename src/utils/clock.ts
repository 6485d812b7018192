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

/** It has not ticked while nobody was listening. */
function read(): number {
  if (Date.now() - now >= MINUTE) now = Date.now();
  return now;
}

/**
 * The time to the minute, for what is said about ages. It goes on by itself, and is handed to whatever computes with it:
 * a function that read the clock would be asked only once.
 */
export const useNow = (): number => useSyncExternalStore(subscribe, read);

/** 65 seconds are "1:05". */
export const formatSeconds = (seconds: number): string =>
  `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;
