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
    : fill(keepTogether(text), values, language);
}

/** No line breaks within « », before a mark, before the Korean way to address a person, or within "e-mail". */
const keepTogether = (text: string) =>
  text.replace(/(?<=«) | (?=[?!:;»%님])/g, "\u00a0").replace(/\b(e)-(?=mail|post)/gi, "$1\u2011");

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
