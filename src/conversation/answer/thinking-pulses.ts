/** Where in a sweep of the shimmer a pulse is felt, and how strongly. */
const PULSES = [
  { at: 0.28, level: 0 },
  { at: 0.4, level: 1 },
  { at: 0.52, level: 2 },
  { at: 0.64, level: 1 },
  { at: 0.76, level: 0 },
];

/** The levels of the pulses that the clock has passed; when it shows less than before, a new sweep has begun. */
export function pulsesBetween(before: number, now: number): number[] {
  "worklet";
  const from = now < before ? 0 : before;
  return PULSES.filter(({ at }) => at > from && at <= now).map(({ level }) => level);
}
