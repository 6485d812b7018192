export const keepLeftToRight = (line: string): string => line;

/** Keeps code left to right, even if it begins with Arabic or Hebrew letters. */
export const LEFT_TO_RIGHT = { dir: "ltr" };
