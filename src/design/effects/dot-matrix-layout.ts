/** The side of the square in which the dots are placed; `DotMatrix` scales it to its size on screen. */
export const MATRIX_SIZE = 56;
const FIRST_CENTER = 6;
const SPACING = 11;

export type Dot = { x: number; y: number; phase?: number };

const center = (index: number): number => FIRST_CENTER + SPACING * index;

/** Where in its cycle a dot starts, from 0 to 1. It looks random, but is the same in every matrix. */
export function phaseOf(index: number): number {
  const mixed = Math.imul(index, 2654435761) ^ Math.imul(index * index, 40503) ^ 2623329751;
  return ((mixed >>> 0) % 1000) / 1000;
}

/** Five rows of five. */
export const FIELD_DOTS: readonly Dot[] = Array.from({ length: 25 }, (_, index) => ({
  x: center(index % 5),
  y: center(Math.floor(index / 5)),
}));

/** The inner three rows of three, which light up. */
export const LIT_DOTS: readonly Required<Dot>[] = Array.from({ length: 9 }, (_, index) => ({
  x: center((index % 3) + 1),
  y: center(Math.floor(index / 3) + 1),
  phase: phaseOf(index),
}));
