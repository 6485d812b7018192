import { chooseGreeting, firstNameOf, greetingElements } from "./greeting";

test.each([
  [22, "evening"],
  [23, "late"],
  [2, "late"],
  [3, "early"],
  [7, "morning"],
  [12, "afternoon"],
  [16, "evening"],
])("at %p o'clock it is %p", (hour, band) => expect(chooseGreeting("Ada", hour, () => 0.99).band).toBe(band));

test("without a name the greeting is for anybody", () => {
  expect(firstNameOf("  Ada  Quill ")).toBe("Ada");
  expect(firstNameOf("  ")).toBeUndefined();
  expect(chooseGreeting(undefined, 8, () => 0)).toEqual({ band: "anonymous", variant: "first" });
});

test.each([
  { text: "Up late, {name}?", elements: ["Up ", "late, ", "*Ada", "?"] },
  { text: "{name} returns!", elements: ["*Ada", " returns!"] },
  { text: "What can I", elements: ["What ", "can ", "I"] },
  { text: "早安，{name}！", elements: ["早安，", "*Ada", "！"] },
])("$text is written in pieces", ({ text, elements }) =>
  expect(greetingElements(text, "Ada").map((it) => (it.isName ? "*" : "") + it.text)).toEqual(elements),
);
