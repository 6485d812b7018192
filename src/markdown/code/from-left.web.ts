export const fromLeft = (line: string): string => line;

/** Code reads from the left, also where it begins with Arabic or Hebrew letters. */
export const FROM_LEFT = { dir: "ltr" };
