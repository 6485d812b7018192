import type { InterfaceLanguage } from "./languages";

export type PluralCategory = "one" | "few" | "many" | "other";
type PluralRule = (count: number) => PluralCategory;

const isWhole = Number.isInteger;
const isIn = (value: number, first: number, last: number) => value >= first && value <= last;
const isMillions = (n: number) => n !== 0 && n % 1_000_000 === 0;

const never: PluralRule = () => "other";
const one: PluralRule = (n) => (n === 1 ? "one" : "other");
const oneOrMillions: PluralRule = (n) => (n === 1 ? "one" : isMillions(n) ? "many" : "other");
const belowTwoOrMillions: PluralRule = (n) => (n < 2 ? "one" : isMillions(n) ? "many" : "other");

const eastSlavic: PluralRule = (n) => {
  if (!isWhole(n)) return "other";
  if (n % 10 === 1 && n % 100 !== 11) return "one";
  return isIn(n % 10, 2, 4) && !isIn(n % 100, 12, 14) ? "few" : "many";
};

/**
 * The standard's rules for whole and decimal counts. The phone's engine has none of its own (no
 * `Intl.PluralRules`), while browsers and tests do, so a fault here would show on the phone alone.
 */
const RULES: Readonly<Record<InterfaceLanguage, PluralRule>> = {
  bg: one,
  cs: (n) => (!isWhole(n) ? "many" : n === 1 ? "one" : isIn(n, 2, 4) ? "few" : "other"),
  da: (n) => (n === 1 || (!isWhole(n) && n < 2) ? "one" : "other"),
  de: one,
  en: one,
  es: oneOrMillions,
  fi: one,
  fil: (n) => ([4, 6, 9].includes(Number(String(n).at(-1))) ? "other" : "one"),
  fr: belowTwoOrMillions,
  hi: (n) => (n <= 1 ? "one" : "other"),
  hu: one,
  id: never,
  it: oneOrMillions,
  ja: never,
  ko: never,
  nb: one,
  nl: one,
  pl: (n) => {
    if (!isWhole(n)) return "other";
    if (n === 1) return "one";
    return isIn(n % 10, 2, 4) && !isIn(n % 100, 12, 14) ? "few" : "many";
  },
  pt: belowTwoOrMillions,
  ro: (n) => (n === 1 ? "one" : !isWhole(n) || n === 0 || isIn(n % 100, 1, 19) ? "few" : "other"),
  ru: eastSlavic,
  sv: one,
  th: never,
  tr: one,
  uk: eastSlavic,
  vi: never,
  "zh-CN": never,
  "zh-Hant": never,
};

export function pluralCategory(language: InterfaceLanguage, count: number): PluralCategory {
  return RULES[language](Math.abs(count));
}
