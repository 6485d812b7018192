const STARTS_RIGHT_TO_LEFT = /^(\P{L}*)(?=[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc])/u;

/**
 * Keeps a line of code left to right. Android takes the direction from the line's first letter, so an invisible mark is
 * put before Arabic and Hebrew ones.
 */
export const keepLeftToRight = (line: string): string => line.replace(STARTS_RIGHT_TO_LEFT, "$1\u200e");

/** Needed in browsers only. */
export const LEFT_TO_RIGHT = {};
