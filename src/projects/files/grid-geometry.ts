const MARGIN = 16;
const GAP = 12;
const SMALLEST_TILE = 180;

/** As many tiles side by side as fit well, two at least. */
export function gridGeometry(width: number): { columns: number; tileWidth: number } {
  const room = width - 2 * MARGIN;
  const columns = Math.max(2, Math.floor((room + GAP) / (SMALLEST_TILE + GAP)));
  return { columns, tileWidth: (room - GAP * (columns - 1)) / columns };
}
