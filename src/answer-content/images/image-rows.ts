import { MAX_MEDIA_HEIGHT } from "../media-size";

/** Between pictures, and between their rows. */
export const IMAGE_GAP = 6;
export const IMAGES_PER_ROW = 2;
const MIN_ASPECT = 0.4;
const MAX_ASPECT = 3;

export type Size = { width: number; height: number };

/** The sizes of pictures with these aspects, width by height. A row fills the width, unless it would get too high. */
export function imageRows(aspects: readonly number[], width: number): Size[][] {
  const rows: Size[][] = [];
  for (let start = 0; start < aspects.length; start += IMAGES_PER_ROW) {
    const row = aspects
      .slice(start, start + IMAGES_PER_ROW)
      .map((aspect) => Math.min(MAX_ASPECT, Math.max(MIN_ASPECT, aspect)));
    const free = width - IMAGE_GAP * (row.length - 1);
    const height = Math.min(MAX_MEDIA_HEIGHT, free / row.reduce((sum, aspect) => sum + aspect, 0));
    rows.push(row.map((aspect) => ({ width: height * aspect, height })));
  }
  return rows;
}
