/*
 * Maps a count to the plural category that its language uses, which the text lookup appends to a
 * key, as in `usage.left_few`. Each language has one rule in a table, and languages with equal
 * grammar share a function. The rules expect a count that isn't negative, which `pluralCategory`
 * ensures before it calls them.
 */
import type { InterfaceLanguage } from "./languages";

export type PluralCategory = "one" | "few" | "many" | "other";
type PluralRule = (count: number) => PluralCategory;

const isWhole = Number.isInteger;
/**
 * Both ends count, and so do decimals between them: 2.5 is in 2 to 4. The rules therefore deal
 * with decimals before they rely on this.
 */
const isIn = (value: number, first: number, last: number) => value >= first && value <= last;
/**
 * Zero is excluded because 0 % 1,000,000 is 0 as well.
 */
const isMillions = (n: number) => n !== 0 && n % 1_000_000 === 0;

const invariable: PluralRule = () => "other";
const one: PluralRule = (n) => (n === 1 ? "one" : "other");
const oneOrMillions: PluralRule = (n) => (n === 1 ? "one" : isMillions(n) ? "many" : "other");
const belowTwoOrMillions: PluralRule = (n) => (n < 2 ? "one" : isMillions(n) ? "many" : "other");

/**
 * The last digit decides, except in the teens: 21 is "one" and 22 "few", but 11 and 12 are "many".
 */
const eastSlavic: PluralRule = (n) => {
  if (!isWhole(n)) return "other";
  if (n % 10 === 1 && n % 100 !== 11) return "one";
  return isIn(n % 10, 2, 4) && !isIn(n % 100, 12, 14) ? "few" : "many";
};

/**
 * The plural rules of the Unicode CLDR for whole and decimal numbers. The app can't use `Intl.PluralRules`, which
 * Hermes, the JavaScript engine on Android, doesn't have.
 */
const RULES: Readonly<Record<InterfaceLanguage, PluralRule>> = {
  bg: one,
  // Decimals come first, or 2.5 would pass as "few".
  cs: (n) => (!isWhole(n) ? "many" : n === 1 ? "one" : isIn(n, 2, 4) ? "few" : "other"),
  // 0.5 and 1.5 are "one", but 0 is whole and so "other".
  da: (n) => (n === 1 || (!isWhole(n) && n < 2) ? "one" : "other"),
  de: one,
  en: one,
  es: oneOrMillions,
  fi: one,
  // Looks at the last written digit, also after a decimal point: 24 and 1.4 both end in 4 and are
  // "other".
  fil: (n) => ([4, 6, 9].includes(Number(String(n).at(-1))) ? "other" : "one"),
  fr: belowTwoOrMillions,
  hi: (n) => (n <= 1 ? "one" : "other"),
  hu: one,
  id: invariable,
  it: oneOrMillions,
  ja: invariable,
  ko: invariable,
  nb: one,
  nl: one,
  // Unlike in `eastSlavic`, only 1 itself is "one", so 21 is "many".
  pl: (n) => {
    if (!isWhole(n)) return "other";
    if (n === 1) return "one";
    return isIn(n % 10, 2, 4) && !isIn(n % 100, 12, 14) ? "few" : "many";
  },
  pt: belowTwoOrMillions,
  // 1 must be tested first, as it also lies in 1 to 19. 101 leaves 1 and is "few", 120 leaves 20
  // and is "other".
  ro: (n) => (n === 1 ? "one" : !isWhole(n) || n === 0 || isIn(n % 100, 1, 19) ? "few" : "other"),
  ru: eastSlavic,
  sv: one,
  th: invariable,
  tr: one,
  uk: eastSlavic,
  vi: invariable,
  "zh-CN": invariable,
  "zh-Hant": invariable,
};

export function pluralCategory(language: InterfaceLanguage, count: number): PluralCategory {
  // The remainder of a negative number is negative in JavaScript: -21 % 10 is -1, which would miss
  // the rule for 21.
  return RULES[language](Math.abs(count));
}
