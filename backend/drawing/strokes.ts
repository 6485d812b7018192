/** Lines through points. Both coordinates run from -1 to 1, y downwards. */
export type Strokes = readonly (readonly (readonly [x: number, y: number])[])[];

/** Each letter is drawn on a grid of 4 by 6: "06 20" is a line from its lower left corner to the middle of its top. */
const LETTERS: Readonly<Record<string, string>> = {
  A: "06 20 46|14 34",
  B: "03 33 44 45 36 06 00 30 41 42 33",
  C: "41 30 10 01 05 16 36 45",
  D: "00 06 26 44 42 20 00",
  E: "40 00 06 46|03 33",
  F: "40 00 06|03 33",
  G: "41 30 10 01 05 16 36 45 43 23",
  H: "00 06|40 46|03 43",
  I: "20 26",
  J: "30 35 26 16 05",
  K: "00 06|40 03 46",
  L: "00 06 46",
  M: "06 00 23 40 46",
  N: "06 00 46 40",
  O: "10 30 41 45 36 16 05 01 10",
  P: "06 00 30 41 42 33 03",
  Q: "10 30 41 45 36 16 05 01 10|24 46",
  R: "06 00 30 41 42 33 03|23 46",
  S: "41 30 10 01 02 13 33 44 45 36 16 05",
  T: "00 40|20 26",
  U: "00 05 16 36 45 40",
  V: "00 26 40",
  W: "00 16 23 36 40",
  X: "00 46|40 06",
  Y: "00 23 40|23 26",
  Z: "00 40 06 46",
};

export const letter = (character: string): Strokes =>
  (LETTERS[character.toUpperCase()] ?? LETTERS.O!)
    .split("|")
    .map((line) =>
      line.split(" ").map((point) => [(Number(point[0]) - 2) * 0.2, (Number(point[1]) - 3) * 0.16] as const),
    );

/** Degrees run clockwise from three o'clock. */
export const arc = (x: number, y: number, radius: number, from: number, to: number): Strokes[number] =>
  Array.from({ length: 25 }, (_, step) => {
    const angle = ((from + ((to - from) * step) / 24) * Math.PI) / 180;
    return [x + radius * Math.cos(angle), y + radius * Math.sin(angle)] as const;
  });

/** How far a point is from the nearest line. */
export function distanceTo(strokes: Strokes, x: number, y: number): number {
  let nearest = Infinity;
  for (const line of strokes) {
    for (let at = 1; at < line.length; at++) {
      const [fromX, fromY] = line[at - 1]!;
      const [toX, toY] = line[at]!;
      const [dx, dy] = [toX - fromX, toY - fromY];
      const along = Math.min(1, Math.max(0, ((x - fromX) * dx + (y - fromY) * dy) / (dx * dx + dy * dy || 1)));
      nearest = Math.min(nearest, Math.hypot(x - fromX - along * dx, y - fromY - along * dy));
    }
  }
  return nearest;
}
