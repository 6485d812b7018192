/*
 * Checks the number formats against exact texts in several languages. The formatters take no
 * language but read the current one from the i18n module, so each test sets it before it formats.
 */
import { i18n, type InterfaceLanguage } from ".";
import { formatDuration, formatPercent, formatShortNumber } from "./numbers";

// The language is shared by the whole module and would leak into the next test.
afterEach(() => i18n.changeLanguage("en"));

// Rounding can move a number to the next unit: 999,950 is 999.95K, which rounds to 1000K and so
// reads "1M".
test.each<[InterfaceLanguage, number, string]>([
  ["en", 0, "0"],
  ["en", 999, "999"],
  ["en", 1250, "1.3K"],
  ["en", 999_950, "1M"],
  ["en", 2_000_000, "2M"],
  ["de", 2500, "2.500"],
  ["ja", 12_000, "12,000"],
])("short in %s, %d reads %s", (language, value, text) => {
  i18n.changeLanguage(language);
  expect(formatShortNumber(value)).toBe(text);
});

test.each<[InterfaceLanguage, number, string]>([
  ["en", 24.4, "24%"],
  ["en", -20, "-20%"],
  ["de", 24, "24\u00a0%"],
  ["tr", 24, "%24"],
])("in %s, %d percent read %s", (language, value, text) => {
  i18n.changeLanguage(language);
  expect(formatPercent(value)).toBe(text);
});

test.each<[InterfaceLanguage, string]>([
  ["en", "5s"],
  ["fi", "5 s"],
  ["ru", "5 с"],
  ["ja", "5 秒"],
])("in %s, five seconds read %s", (language, text) => {
  i18n.changeLanguage(language);
  expect(formatDuration(5).replace("\u00a0", " ")).toBe(text);
});

test("a formatter is made once, not for each number", () => {
  const makeFormat = jest.spyOn(Intl, "NumberFormat");
  // No earlier test here uses Ukrainian, so its percent formatter isn't kept yet and must be made
  // exactly once.
  i18n.changeLanguage("uk");
  expect([formatPercent(1), formatPercent(2)]).toEqual(["1%", "2%"]);
  expect(makeFormat).toHaveBeenCalledTimes(1);
});
