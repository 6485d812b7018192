/*
 * Checks that texts are split and cut between whole characters.
 */
import { cutText, splitCharacters } from "./characters";

test("an emoji is one character, however many it is made of", () => {
  const characters = ["a", "😀", "👨‍👩‍👧", "🇮🇹", "🇮🇱", "👍🏽", "❤️‍🔥", "1️⃣", "🏴󠁧󠁢󠁳󠁣󠁴󠁿", "é", "\n", "语"];
  expect(splitCharacters(characters.join(""))).toEqual(characters);
});

// Lengths are in UTF-16 units: the family takes 8, three emojis of 2 and two joiners of 1, so with
// the "a" it needs 9.
test.each([
  { text: "abc", length: 3, cut: "abc" },
  { text: "abcd", length: 3, cut: "abc" },
  { text: "a👨‍👩‍👧b", length: 8, cut: "a" },
  { text: "a👨‍👩‍👧b", length: 9, cut: "a👨‍👩‍👧" },
])("$text cut to $length is $cut", ({ text, length, cut }) => expect(cutText(text, length)).toBe(cut));
