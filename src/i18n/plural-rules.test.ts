/*
 * Compares `pluralCategory` with a table of counts, sorted by the category that each must get.
 * Languages with the same expectations share an entry, which is then spread out so that each
 * language is a test of its own. The counts sit around the borders of the rules, such as 11, 21
 * and 101, and include decimals.
 */
import type { InterfaceLanguage } from "./languages";
import { pluralCategory, type PluralCategory } from "./plural-rules";

type Expected = [languages: InterfaceLanguage[], counts: Partial<Record<PluralCategory, number[]>>];

// The plural rules of the Unicode CLDR, for numbers at which the languages differ.
const STANDARD: Expected[] = [
  [
    ["bg", "de", "en", "fi", "hu", "nb", "nl", "sv", "tr"],
    { one: [1], other: [0, 0.5, 1.5, 2, 3, 5, 11, 21, 101, 1_000_000] },
  ],
  [["da"], { one: [0.5, 1, 1.5], other: [0, 2, 2.5, 11, 21, 101] }],
  [["hi"], { one: [0, 0.5, 1], other: [1.5, 2, 11, 21, 101] }],
  [["fil"], { one: [0, 0.5, 1, 2, 3, 5, 7, 8, 10, 11, 21, 105], other: [4, 6, 9, 14, 16, 19, 24, 1.4] }],
  [["es", "it"], { one: [1], many: [1_000_000, 2_000_000], other: [0, 0.5, 1.5, 2, 11, 21, 1000, 1_000_001] }],
  [["fr", "pt"], { one: [0, 0.5, 1, 1.5], many: [1_000_000, 2_000_000], other: [2, 2.5, 11, 21, 1000, 1_000_001] }],
  [["cs"], { one: [1], few: [2, 3, 4], many: [0.5, 1.5, 2.5], other: [0, 5, 11, 12, 21, 22, 102, 1_000_000] }],
  [["ro"], { one: [1], few: [0, 1.5, 2, 11, 19, 101, 112, 119], other: [20, 21, 22, 100, 120, 1_000_000] }],
  [
    ["pl"],
    { one: [1], few: [2, 4, 22, 34, 102], many: [0, 5, 11, 12, 14, 21, 25, 101, 112, 1_000_000], other: [0.5, 1.5] },
  ],
  [
    ["ru", "uk"],
    { one: [1, 21, 101], few: [2, 4, 22, 102], many: [0, 5, 11, 12, 14, 25, 111, 112, 1_000_000], other: [0.5, 1.5] },
  ],
  [["id", "ja", "ko", "th", "vi", "zh-CN", "zh-Hant"], { other: [0, 0.5, 1, 2, 3, 5, 11, 21, 1_000_000] }],
];

/**
 * One case per language, so that a failure names the language and not its group.
 */
const cases = STANDARD.flatMap(([languages, counts]) => languages.map((language) => ({ language, counts })));

test.each(cases)("$language has the standard's plural forms", ({ language, counts }) => {
  // Keeps the counts that do get the category they are listed under. A wrong one drops out of its
  // list: if 21 were "other" in Russian, `one` would come out as [1, 101] and differ from [1, 21,
  // 101].
  const chosen = Object.fromEntries(
    Object.entries(counts).map(([category, list]) => [
      category,
      list.filter((count) => pluralCategory(language, count) === category),
    ]),
  );
  expect(chosen).toEqual(counts);
});
