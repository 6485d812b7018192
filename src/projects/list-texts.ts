import { interfaceLanguage, type Translate } from "@/i18n";
import { humanizeTimestamp } from "@/i18n/humanize-timestamp";

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;
const UNITS = [
  { length: 365 * DAY, suffix: "y" },
  { length: 30 * DAY, suffix: "mo" },
  { length: DAY, suffix: "d" },
  { length: HOUR, suffix: "h" },
  { length: MINUTE, suffix: "m" },
];

/**
 * The age of a list's entry in as few letters as possible: "5m", "3d". Other languages get whole words, since the
 * letters are English: in Turkish, "2d" would be two minutes.
 */
export function formatListTimestamp(time: number, t: Translate, now: number): string {
  if (interfaceLanguage() !== "en") return humanizeTimestamp(time, t, now);
  const age = now - time;
  const unit = UNITS.find(({ length }) => age >= length);
  return unit ? `${Math.floor(age / unit.length)}${unit.suffix}` : "now";
}

/** More than any row shows. On a whole answer the patterns below could take seconds. */
const PREVIEW_LENGTH = 2000;
const FENCE = "```";

const REPLACEMENTS: readonly (readonly [RegExp, string])[] = [
  // The row of dashes beneath a table's header, then the bars between cells.
  [/^[ |:-]*\|[ |:-]*$/gm, ""],
  [/\|/g, " "],
  [/#{1,6}\s+/g, ""],
  [/[*_]{1,3}(.*?)[*_]{1,3}/g, "$1"],
  [/`([^`]+)`/g, "$1"],
  [/!\[([^\]]*)]\([^)]*\)/g, "$1"],
  [/\[([^\]]+)]\([^)]*\)/g, "$1"],
  [/^\s*[*+-]\s+/gm, ""],
  [/^\s*\d+\.\s+/gm, ""],
  [/^\s*>\s*/gm, ""],
  [/^\s*[*_-]{3,}\s*$/gm, ""],
  [/<[^>]*>/g, ""],
  [/\s+/g, " "],
];

/** The beginning of a markdown text, on one line and without markup. */
export function stripMarkdown(text = ""): string {
  const start = withoutFencedBlocks(text).slice(0, PREVIEW_LENGTH);
  return REPLACEMENTS.reduce((plain, [pattern, by]) => plain.replace(pattern, by), start).trim();
}

/** Keeps a block that has no closing fence. */
function withoutFencedBlocks(text: string): string {
  const pieces = text.split(FENCE);
  const last = pieces.length - 1;
  return pieces.map((piece, index) => (index % 2 === 0 ? piece : index === last ? FENCE + piece : "")).join("");
}
