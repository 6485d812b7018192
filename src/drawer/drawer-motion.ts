/** At least this much of the window stays uncovered beside the open drawer. */
const DRAWER_GAP = 56;
const DRAWER_MAX_WIDTH = 360;

/** A closed drawer is pulled out from this strip along the edge. */
export const SWIPE_EDGE_WIDTH = 24;
/** A finger that has moved so far sideways drags the drawer; one that has moved so far up or down scrolls. */
export const SWIPE_ACTIVE_OFFSET = 12;
const SWIPE_MIN_OFFSET = 5;
/** In points per second. */
const SWIPE_MIN_VELOCITY = 250;
const SWIPE_MIN_DISTANCE = 32;

export const drawerWidthIn = (windowWidth: number): number => Math.min(windowWidth - DRAWER_GAP, DRAWER_MAX_WIDTH);

export function minmax(value: number, min: number, max: number): number {
  "worklet";
  return Math.min(Math.max(value, min), max);
}

/** Whether the drawer opens after a drag. A flick or a long drag decides; after a shorter one it goes back. */
export function opensOnRelease(
  { translationX, velocityX }: { translationX: number; velocityX: number },
  wasOpen: boolean,
): boolean {
  "worklet";
  const isFlick = Math.abs(translationX) > SWIPE_MIN_OFFSET && Math.abs(velocityX) > SWIPE_MIN_VELOCITY;
  if (!isFlick && Math.abs(translationX) <= SWIPE_MIN_DISTANCE) return wasOpen;
  return velocityX === 0 ? translationX > 0 : velocityX > 0;
}
