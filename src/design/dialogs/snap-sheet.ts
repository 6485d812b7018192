type Release = {
  /** How far the sheet is from where it opened, downwards. */
  offset: number;
  /** Points a second, downwards. */
  velocity: number;
  height: number;
  /** How much further up it can go. */
  reserve: number;
};

/** How far a swipe carries on after the finger has left, in seconds. */
const CARRY = 0.15;
const CLOSING_SHARE = 0.35;

/** Where a sheet comes to rest after a drag; it closes when it has gone far enough down. */
export function snapSheet({ offset, velocity, height, reserve }: Release): number | "closed" {
  "worklet";
  const heading = offset + velocity * CARRY;
  if (heading > height * CLOSING_SHARE) return "closed";
  return heading < -reserve / 2 ? -reserve : 0;
}
