import { en } from "./en";
import { INTERFACE_LANGUAGES, resources, type InterfaceLanguage } from "./languages";

type Texts = Record<string, string>;

/** A catalogue as one list: { "common.cancel": "Cancel", … } */
const textsOf = (branch: object, path = ""): Texts =>
  Object.assign(
    {},
    ...Object.entries(branch).map(([name, value]) =>
      typeof value === "string" ? { [path + name]: value } : textsOf(value, `${path}${name}.`),
    ),
  );

const english = textsOf(en);
const familyOf = (key: string) => key.replace(/_(one|few|many|other)$/, "");

/** The plural forms that a language's counts choose; English has the keys of the first and the last everywhere. */
const formsOf = (language: InterfaceLanguage) =>
  ["one", "few", "many", "other"].filter(
    (form) =>
      ["one", "other"].includes(form) ||
      new Intl.PluralRules(language).resolvedOptions().pluralCategories.includes(form as Intl.LDMLPluralRule),
  );

/** What the program puts into a text or marks in it, line by line; the order within a line is the language's own. */
const partsOf = (text: string) =>
  text.split("\n").map((line) => (line.match(/{{[^{}]*}}|<\/?\w+>/g) ?? []).sort().join(" "));

/** Where one line holds all, as in Japanese, whose sentence ends behind the links. */
const inOneLine = (parts: string[]) => parts.join(" ").split(" ").filter(Boolean).sort().join(" ");

function faultsOf(key: string, text: string): string[] {
  const forMany = english[`${familyOf(key)}_other`] ?? "";
  const model = english[key] ?? forMany;
  const parts = partsOf(text);
  // "This file" needs no number; where the form for one also serves 21, it does.
  const hasParts =
    key === "auth.legal"
      ? inOneLine(parts) === inOneLine(partsOf(model))
      : [model, forMany].some((wanted) => parts.join("\n") === partsOf(wanted).join("\n"));
  const withoutParts = text.replace(/{{[^{}]*}}|<(\w+)>[^<>]+<\/\1>/g, "");
  return [
    !hasParts && "other placeholders, tags or line breaks",
    /[<>{}]/.test(withoutParts) && "a broken placeholder or tag",
    text.trim() !== text && "a blank at its end",
    text === "" && "nothing",
    text.includes("Zephal") !== model.includes("Zephal") && "the brand word missing or added",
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

  test("fit the program", () => {
    const faults = Object.entries(texts).flatMap(([key, text]) =>
      faultsOf(key, text).map((fault) => `${key} has ${fault}`),
    );
    const unknown = Object.keys(texts).filter((key) => !keys.includes(key));
    // Such a family would change its language with the count.
    const partial = gaps.filter((gap) =>
      Object.keys(texts).some((key) => key !== gap && familyOf(key) === familyOf(gap)),
    );
    expect({ faults, unknown, partial }).toEqual({ faults: [], unknown: [], partial: [] });
  });

  // No failure: a gap shows in English, so a new text can wait for its translators.
  for (const gap of gaps) test.todo(`lack ${gap}, which shows in English until it is translated`);
});
