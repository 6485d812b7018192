const UNITS = [
  { size: 1e9, sign: "B" },
  { size: 1e6, sign: "M" },
  { size: 1e3, sign: "K" },
];

const toTenth = (value: number) => Math.round(value * 10) / 10;

/** Short, and the same in every language: 1250 is "1.3K". */
export function formatCount(count: number): string {
  // What rounds up to a thousand of one unit is one of the next.
  const unit = UNITS.find(({ size }) => toTenth((count / size) * 1000) >= 1000);
  return unit ? `${toTenth(count / unit.size)}${unit.sign}` : String(toTenth(count));
}
