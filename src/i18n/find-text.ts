import type { TextCatalogue, TextValues } from "./catalogue";
import type { InterfaceLanguage } from "./languages";
import { pluralCategory } from "./plural-rules";

type Catalogues = Readonly<Partial<Record<InterfaceLanguage, TextCatalogue>>>;

/**
 * The text at `key` with its placeholders filled. What a language lacks comes from English. What English lacks too,
 * such as a role that the service has invented since, goes by the service's own name.
 */
export function findText(
  catalogues: Catalogues,
  language: InterfaceLanguage,
  key: string,
  values: TextValues = {},
): string {
  const text = textIn(catalogues, language, key, values.count) ?? textIn(catalogues, "en", key, values.count);
  return text === undefined
    ? readableName(key.slice(key.lastIndexOf(".") + 1))
    : fill(keepTogether(text, language), values, language);
}

const ONE_LETTER_WORD = /(?<=(?<![\p{L}\p{N}])\p{L}) (?=\S)/gu;
const LANGUAGES_WITH_SHORT_PREPOSITIONS: readonly InterfaceLanguage[] = ["bg", "cs", "pl", "ru", "uk"];

/** Forbids line breaks where a reader would stumble over them. */
function keepTogether(text: string, language: InterfaceLanguage): string {
  const joined = text
    // Within « », before a mark or a dash, and before the Korean way to address a person.
    .replace(/(?<=«) | (?=[?!:;»%님–—])/g, "\u00a0")
    // Behind a short first part: "E-Mail", "най-добрите".
    .replace(/(?<=(?<!\p{L})\p{L}{1,4})-(?=\p{L})/gu, "\u2011");
  // "w", "v" and "в" belong to the word that follows.
  return LANGUAGES_WITH_SHORT_PREPOSITIONS.includes(language) ? joined.replace(ONE_LETTER_WORD, "\u00a0") : joined;
}

/** "SWISS_GERMAN" reads "Swiss german". */
export function readableName(code: string): string {
  const words = code.toLowerCase().replaceAll("_", " ");
  return words.charAt(0).toUpperCase() + words.slice(1);
}

function textIn(catalogues: Catalogues, language: InterfaceLanguage, key: string, count: unknown): string | undefined {
  const catalogue = catalogues[language];
  const form = typeof count === "number" ? textAt(catalogue, `${key}_${pluralCategory(language, count)}`) : undefined;
  return form ?? textAt(catalogue, key);
}

function textAt(catalogue: unknown, key: string): string | undefined {
  let branch = catalogue;
  for (const name of key.split(".")) {
    if (typeof branch !== "object" || branch === null || !Object.hasOwn(branch, name)) return undefined;
    branch = (branch as Record<string, unknown>)[name];
  }
  return typeof branch === "string" ? branch : undefined;
}

function fill(text: string, values: TextValues, language: InterfaceLanguage): string {
  return text.replace(/{{(\w+)(, number)?}}/g, (_, name: string, isNumber?: string) => {
    const value = values[name];
    return isNumber && typeof value === "number" ? new Intl.NumberFormat(language).format(value) : String(value ?? "");
  });
}
