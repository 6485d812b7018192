import type { TextCatalogue, TextValues } from "./catalogue";
import { numberFormat } from "./formats";
import type { InterfaceLanguage } from "./languages";
import { pluralCategory } from "./plural-rules";

type Catalogues = Readonly<Partial<Record<InterfaceLanguage, TextCatalogue>>>;

/**
 * The text at `key` with its placeholders filled, in English if the language lacks it. If English lacks it too, as for
 * a role that is new on the server, the name in the key is shown.
 */
export function findText(
  catalogues: Catalogues,
  language: InterfaceLanguage,
  key: string,
  values: TextValues = {},
): string {
  const text = lookUpText(catalogues, language, key, values.count) ?? lookUpText(catalogues, "en", key, values.count);
  return text === undefined
    ? readableName(key.slice(key.lastIndexOf(".") + 1))
    : fillPlaceholders(addNonBreakingCharacters(text, language), values, language);
}

// Both begin with the character that they replace, so that the letters before it are only looked at where it stands.
const HYPHEN_AFTER_SHORT_PART = /-(?<=(?<!\p{L})\p{L}{1,4}-)(?=\p{L})/gu;
const SPACE_AFTER_ONE_LETTER = / (?<=(?<![\p{L}\p{N}])\p{L} )(?=\S)/gu;
const LANGUAGES_WITH_SHORT_PREPOSITIONS: readonly InterfaceLanguage[] = ["bg", "cs", "pl", "ru", "uk"];

/** Prevents line breaks that would separate, for example, a question mark from its sentence. */
function addNonBreakingCharacters(text: string, language: InterfaceLanguage): string {
  const joined = text
    // Within « », before punctuation, dashes and middle dots, and before the Korean form of address "님".
    .replace(/(?<=«) | (?=[?!:;»%님–—·])/g, "\u00a0")
    // After a short first part: "E-Mail", "най-добрите".
    .replace(HYPHEN_AFTER_SHORT_PART, "\u2011");
  // Prepositions of one letter, such as "w", "v" and "в", must not end a line.
  return LANGUAGES_WITH_SHORT_PREPOSITIONS.includes(language)
    ? joined.replace(SPACE_AFTER_ONE_LETTER, "\u00a0")
    : joined;
}

/** "SWISS_GERMAN" reads "Swiss german". */
export function readableName(code: string): string {
  const words = code.toLowerCase().replaceAll("_", " ");
  return words.charAt(0).toUpperCase() + words.slice(1);
}

function lookUpText(
  catalogues: Catalogues,
  language: InterfaceLanguage,
  key: string,
  count: unknown,
): string | undefined {
  const catalogue = catalogues[language];
  const form =
    typeof count === "number" ? textAtPath(catalogue, `${key}_${pluralCategory(language, count)}`) : undefined;
  return form ?? textAtPath(catalogue, key);
}

function textAtPath(catalogue: unknown, key: string): string | undefined {
  let branch = catalogue;
  for (const name of key.split(".")) {
    if (typeof branch !== "object" || branch === null || !Object.hasOwn(branch, name)) return undefined;
    branch = (branch as Record<string, unknown>)[name];
  }
  return typeof branch === "string" ? branch : undefined;
}

function fillPlaceholders(text: string, values: TextValues, language: InterfaceLanguage): string {
  return text.replace(/{{(\w+)(, number)?}}/g, (_, name: string, isNumber?: string) => {
    const value = values[name];
    return isNumber && typeof value === "number" ? numberFormat(language).format(value) : String(value ?? "");
  });
}
