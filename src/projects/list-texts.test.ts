/*
 * Pins down how list rows write ages and previews: the bounds between units, whole words outside
 * English, the markdown that is stripped, and the time that stripping may take.
 */
import { i18n, t } from "@/i18n";
import { cpuTime } from "@/utils/test-support";

import { formatListTimestamp, stripMarkdown } from "./list-texts";

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

// Both sides of a bound matter: 364 days are 12 whole months of 30 days, while 365 days already
// read "1y". A time in the future reads "now".
test.each([
  [-HOUR, "now"],
  [MINUTE - 1, "now"],
  [MINUTE, "1m"],
  [DAY - MINUTE, "23h"],
  [29 * DAY, "29d"],
  [364 * DAY, "12mo"],
  [365 * DAY, "1y"],
])("an age of %d ms reads %s", (age, text) => expect(formatListTimestamp(1e12 - age, t, 1e12)).toBe(text));

test("other languages get whole words", () => {
  // The language is shared with the tests that follow, so English is set again at the end.
  i18n.changeLanguage("tr");
  expect(formatListTimestamp(1e12 - 2 * DAY, t, 1e12)).toBe("2 gün önce");
  i18n.changeLanguage("en");
});

test.each([
  [undefined, ""],
  ["**Tides** in [the bay](https://x.y)", "Tides in the bay"],
  ["# Plan\n\n- first\n> second", "Plan first second"],
  ["Before\n```js\ncode # **here**\n```\nafter", "Before after"],
  ["| | Mill A |\n|---|---:|\n| **Price** | 21.50 |\n\nTake it.", "Mill A Price 21.50 Take it."],
  ["Text ```never closed", "Text ```never closed"],
  ["snake_case_name, ![a sketch](x.png) <b>and</b> `code`", "snakecasename, a sketch and code"],
])("%j reads %j in a list", (markdown, text) => expect(stripMarkdown(markdown)).toBe(text));

// Each piece begins or repeats a pattern that could make a regular expression backtrack.
test.each(["\n", "|", "-", "|\n", "[", "![", "<", "*a", "`", "```"])("50,000 times %j are stripped fast", (piece) => {
  expect(cpuTime(() => stripMarkdown(piece.repeat(50_000)))).toBeLessThan(250);
});
