/** The haptic pulses during one sweep of the shimmer: when, as a share of the sweep, and how strong. */
const PULSES = [
  { at: 0.28, level: 0 },
  { at: 0.4, level: 1 },
  { at: 0.52, level: 2 },
  { at: 0.64, level: 1 },
  { at: 0.76, level: 0 },
];

/** The levels of the pulses between two times of the clock. If `now` is smaller, a new sweep has begun. */
export function pulsesBetween(before: number, now: number): number[] {
  "worklet";
  const from = now < before ? 0 : before;
  return PULSES.filter(({ at }) => at > from && at <= now).map(({ level }) => level);
}
