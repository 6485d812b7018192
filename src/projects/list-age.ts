import { useState } from "react";

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;
const UNITS = [
  { length: 365 * DAY, suffix: "y" },
  { length: 30 * DAY, suffix: "mo" },
  { length: DAY, suffix: "d" },
  { length: HOUR, suffix: "h" },
  { length: MINUTE, suffix: "m" },
];

/** How old an entry of a list is, in as few letters as possible: "5m", "3d". The same in every language. */
export function formatListTimestamp(time: number, now: number): string {
  const age = now - time;
  const unit = UNITS.find(({ length }) => age >= length);
  return unit ? `${Math.floor(age / unit.length)}${unit.suffix}` : "now";
}

/** What ages in a list are counted to: the time when the screen opened, or the list was last loaded since. */
export function useListTime({ dataUpdatedAt }: { dataUpdatedAt: number }): number {
  const [openedAt] = useState(Date.now);
  return Math.max(openedAt, dataUpdatedAt);
}
