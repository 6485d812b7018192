/*
 * Checks the greeting helpers as pure functions: the hour and the random number are passed in, so
 * no clock or chance has to be mocked. The last two tables follow a translated text through both
 * steps, first cut into elements, then joined into groups that a line break must not split.
 */
import { firstNameOf, chooseGreeting, greetingElements, groupIntoWords } from "./greeting";

// The hours lie at the edges of the bands. Late runs across midnight, so 23 and 2 both belong to
// it and 3 is the first early hour.
test.each([
  [22, "evening"],
  [23, "late"],
  [2, "late"],
  [3, "early"],
  [7, "morning"],
  [12, "afternoon"],
  [16, "evening"],
])("at %p o'clock it is %p", (hour, band) => expect(chooseGreeting("Ada", hour, 0.99).band).toBe(band));

test("without a name the greeting is for anybody", () => {
  // Trimming leaves an empty string, which has to become undefined, as a missing name is what
  // selects the anonymous band.
  expect(firstNameOf("  ", "en")).toBeUndefined();
  expect(chooseGreeting(undefined, 8, 0)).toEqual({ band: "anonymous", variant: "first" });
});

test("the greeting uses the given name, which is the last one in Vietnamese", () => {
  expect(firstNameOf("  Ada  Quill ", "en")).toBe("Ada");
  expect(firstNameOf("Nguyễn Văn An", "vi")).toBe("An");
});

// A star marks the name. A word keeps the space after it, but the text after the name keeps its
// leading space, as in " returns!": grouping needs it to see that a new word starts.
test.each([
  { text: "Up late, {name}?", elements: ["Up ", "late, ", "*Ada", "?"] },
  { text: "{name} returns!", elements: ["*Ada", " returns!"] },
  { text: "What can I", elements: ["What ", "can ", "I"] },
  { text: "早安，{name}！", elements: ["早安，", "*Ada", "！"] },
])("$text is written in pieces", ({ text, elements }) =>
  expect(greetingElements(text, "Ada").map((it) => (it.isName ? "*" : "") + it.text)).toEqual(elements),
);

// A no-break space isn't the plain space that grouping looks for, so the French question mark
// stays with the name.
test.each([
  ["Up late, {name}?", ["Up ", "late, ", "Ada?"]],
  ["Déjà réveillé, {name}\u00a0?", ["Déjà ", "réveillé, ", "Ada\u00a0?"]],
  ["¡{name} ha vuelto!", ["¡Ada", " ha ", "vuelto!"]],
  ["こんばんは、{name}さん！", ["こんばんは、", "Adaさん！"]],
  ["{name}\u00a0님, 다시 오셨네요!", ["Ada\u00a0님, ", "다시 ", "오셨네요!"]],
])("%s breaks only between words", (text, words) =>
  expect(groupIntoWords(greetingElements(text, "Ada")).map((word) => word.map((it) => it.text).join(""))).toEqual(
    words,
  ),
);
