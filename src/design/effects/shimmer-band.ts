import { SHIMMER_SPREAD } from "./shimmer-clock";

const NARROWEST_BAND = 48;

export function bandWidth(width: number): number {
  "worklet";
  return Math.max(width * SHIMMER_SPREAD, NARROWEST_BAND);
}

/** The band's left edge: just left of the text at 0, just right of it at 1. */
export function bandOffset(width: number, clock: number): number {
  "worklet";
  return -bandWidth(width) + clock * (width + bandWidth(width));
}
