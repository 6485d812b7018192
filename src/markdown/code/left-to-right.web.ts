export const keepLeftToRight = (line: string): string => line;

/** Code reads from the left, also where it begins with Arabic or Hebrew letters. */
export const LEFT_TO_RIGHT = { dir: "ltr" };
