import { useEffect, useState } from "react";

export const COOLDOWN_SECONDS = 60;

/** A wait of some seconds. What remains is read off the clock, so a late tick never shows a wrong count. */
export function useCooldown(seconds: number, running = false) {
  const [endsAt, setEndsAt] = useState(() => (running ? Date.now() + seconds * 1000 : 0));
  const [now, setNow] = useState(Date.now);
  const remaining = Math.max(0, Math.ceil((endsAt - now) / 1000));

  useEffect(() => {
    if (remaining === 0) return;
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, [remaining]);

  const start = () => {
    const startedAt = Date.now();
    setEndsAt(startedAt + seconds * 1000);
    setNow(startedAt);
  };
  return { remaining, start };
}

/** 65 seconds are "1:05". */
export const formatCooldown = (seconds: number): string =>
  `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;
