import { en } from "./en";
import { INTERFACE_LANGUAGES, resources, type InterfaceLanguage } from "./languages";

type Texts = Record<string, string>;

/** The texts of a catalogue by their paths: { "common.cancel": "Cancel", … } */
const textsOf = (branch: object, path = ""): Texts =>
  Object.assign(
    {},
    ...Object.entries(branch).map(([name, value]) =>
      typeof value === "string" ? { [path + name]: value } : textsOf(value, `${path}${name}.`),
    ),
  );

const english = textsOf(en);
const familyOf = (key: string) => key.replace(/_(one|few|many|other)$/, "");

/** The plural forms that a language needs. "one" and "other" are always needed, since English has them. */
const formsOf = (language: InterfaceLanguage) =>
  ["one", "few", "many", "other"].filter(
    (form) =>
      ["one", "other"].includes(form) ||
      new Intl.PluralRules(language).resolvedOptions().pluralCategories.includes(form as Intl.LDMLPluralRule),
  );

/** The placeholders and tags of each line, sorted, since their order depends on the language. */
const placeholdersOf = (text: string) =>
  text.split("\n").map((line) => (line.match(/{{[^{}]*}}|<\/?\w+>/g) ?? []).sort().join(" "));

/** Ignores line breaks: in Japanese, the sentence ends after the links, so it can't be divided as in English. */
const inOneLine = (parts: string[]) => parts.join(" ").split(" ").filter(Boolean).sort().join(" ");

function faultsOf(key: string, text: string): string[] {
  const forMany = english[`${familyOf(key)}_other`] ?? "";
  const model = english[key] ?? forMany;
  const placeholders = placeholdersOf(text);
  // The form "one" may leave out the number ("this file"), unless the language also uses it for 21.
  const hasPlaceholders =
    key === "auth.legal"
      ? inOneLine(placeholders) === inOneLine(placeholdersOf(model))
      : [model, forMany].some((wanted) => placeholders.join("\n") === placeholdersOf(wanted).join("\n"));
  const rest = text.replace(/{{[^{}]*}}|<(\w+)>[^<>]+<\/\1>/g, "");
  return [
    !hasPlaceholders && "other placeholders, tags or line breaks",
    /[<>{}]/.test(rest) && "a broken placeholder or tag",
    text.trim() !== text && "white space at its beginning or end",
    text === "" && "no characters",
    text.includes("Zephal") !== model.includes("Zephal") && '"Zephal" missing or added',
  ].filter((fault) => fault !== false);
}

const keysOf = (language: InterfaceLanguage) =>
  Object.keys(english).flatMap((key) =>
    key.endsWith("_one")
      ? formsOf(language).map((form) => `${familyOf(key)}_${form}`)
      : key.endsWith("_other")
        ? []
        : [key],
  );

describe.each(INTERFACE_LANGUAGES)("the texts of %s", (language) => {
  const texts = textsOf(resources[language]);
  const keys = keysOf(language);
  const gaps = keys.filter((key) => !(key in texts));

  test("have the right placeholders and plural forms", () => {
    const faults = Object.entries(texts).flatMap(([key, text]) =>
      faultsOf(key, text).map((fault) => `${key} has ${fault}`),
    );
    const unknown = Object.keys(texts).filter((key) => !keys.includes(key));
    // With only some of the plural forms, the text would be in English for some counts.
    const partial = gaps.filter((gap) =>
      Object.keys(texts).some((key) => key !== gap && familyOf(key) === familyOf(gap)),
    );
    expect({ faults, unknown, partial }).toEqual({ faults: [], unknown: [], partial: [] });
  });

  // No failure: a gap shows in English, so a new text can wait for its translators.
  for (const gap of gaps) test.todo(`lack ${gap}, which shows in English until it is translated`);
});
