const FROM_RIGHT = /^(\P{L}*)(?=[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc])/u;

/**
 * Code reads from the left. Here the first letter of a line decides, so a mark that nobody sees stands before those of
 * Arabic and Hebrew.
 */
export const keepLeftToRight = (line: string): string => line.replace(FROM_RIGHT, "$1\u200e");

export const LEFT_TO_RIGHT = {};
