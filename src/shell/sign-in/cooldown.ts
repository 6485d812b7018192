import { useEffect, useState } from "react";

const COOLDOWN_MS = 60_000;

/**
 * The seconds until another mail can be sent. Computed from the clock at each tick, because a timer may be late or
 * pause in the background.
 */
export function useCooldown(isRunning = false) {
  const [endsAt, setEndsAt] = useState(() => (isRunning ? Date.now() + COOLDOWN_MS : 0));
  const [now, setNow] = useState(Date.now);
  const remaining = Math.max(0, Math.ceil((endsAt - now) / 1000));

  useEffect(() => {
    if (remaining === 0) return;
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, [remaining]);

  const start = () => {
    const startedAt = Date.now();
    setEndsAt(startedAt + COOLDOWN_MS);
    setNow(startedAt);
  };
  return { remaining, start };
}
