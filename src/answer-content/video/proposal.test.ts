/*
 * Checks the limits of the prompt length, the countdown's rounding and the price of a video.
 */
import { costOf, formatTimeLeft, isPromptLongEnough } from "./proposal";

// The third prompt comes to 14 + 1 + 14 = 29 characters once trimmed and collapsed, the fourth to
// 14 + 1 + 15 = 30.
test.each([
  ["x".repeat(29), false],
  ["x".repeat(30), true],
  [`  ${"x".repeat(14)}${" ".repeat(9)}${"y".repeat(14)}\n`, false],
  [`${"x".repeat(14)} \n ${"y".repeat(15)}`, true],
])("the prompt %j is long enough: %s", (prompt, isEnough) => expect(isPromptLongEnough(prompt)).toBe(isEnough));

test.each([
  [65_000, "1:05"],
  [65_001, "1:06"],
  [59_999, "1:00"],
  [0, "0:00"],
])("%s milliseconds are shown as %s", (milliseconds, text) => expect(formatTimeLeft(milliseconds)).toBe(text));

// Eight seconds cost 2 × 8 = 16 without sound and 4 × 8 = 32 with it.
test("sound has a price of its own", () => {
  const consent = { creditCostWithAudio: 4, creditCostWithoutAudio: 2 } as Parameters<typeof costOf>[0];
  const choices = { prompt: "", duration: 8, aspectRatio: "16:9", hasSound: false };
  expect([costOf(consent, choices), costOf(consent, { ...choices, hasSound: true })]).toEqual([16, 32]);
});
