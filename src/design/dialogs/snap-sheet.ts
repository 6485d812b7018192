type DragEnd = {
  /** How far the sheet is from where it opened, downwards. */
  offset: number;
  /** Points a second, downwards. */
  velocity: number;
  height: number;
  /** How much further up it can go. */
  pullUpRange: number;
};

/** A sheet snaps to where it would be this much later, had it kept the finger's speed. */
const GLIDE_SECONDS = 0.15;
/** The share of its height that a sheet has to be dragged down to close. */
const CLOSE_THRESHOLD = 0.35;

/** The offset to which a sheet moves after a drag. */
export function snapSheet({ offset, velocity, height, pullUpRange }: DragEnd): number | "closed" {
  "worklet";
  const landing = offset + velocity * GLIDE_SECONDS;
  if (landing > height * CLOSE_THRESHOLD) return "closed";
  return landing < -pullUpRange / 2 ? -pullUpRange : 0;
}
