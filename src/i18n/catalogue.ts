import type { en } from "./en";

type PluralForm = "one" | "few" | "many" | "other";

/** "daysAgo_one" and "daysAgo_other" belong to the family "daysAgo"; any other name is its own. */
type FamilyOf<Name extends string> = Name extends `${infer Family}_${PluralForm}` ? Family : Name;

/** Every text under a branch: its key and what its placeholders take. */
type TextsIn<Branch, Path extends string = ""> = {
  [Name in keyof Branch & string]: Branch[Name] extends string
    ? {
        key: `${Path}${FamilyOf<Name>}`;
        text: Branch[Name];
        values: Placeholders<Branch[Name]> | (Name extends FamilyOf<Name> ? never : "count");
      }
    : TextsIn<Branch[Name], `${Path}${Name}.`>;
}[keyof Branch & string];

type Placeholders<Text extends string> = Text extends `${string}{{${infer Inside}}}${infer Rest}`
  ? (Inside extends `${infer Name},${string}` ? Name : Inside) | Placeholders<Rest>
  : never;

type TagsIn<Text extends string> = Text extends `${string}</${infer Name}>${infer Rest}` ? Name | TagsIn<Rest> : never;

type Texts = { [Text in TextsIn<typeof en> as Text["key"]]: Text };

/** The path of a text, "common.cancel". A text that depends on a count goes by its path without the plural form. */
export type TextKey = keyof Texts;

export type TextValue = string | number;
export type TextValues = Readonly<Record<string, TextValue | undefined>>;

/** What follows a key in a lookup: nothing, or a value for each of the text's placeholders. */
export type ValuesFor<Key extends TextKey> = [TextKey] extends [Key]
  ? [values?: TextValues]
  : [Texts[Key]["values"]] extends [never]
    ? []
    : [values: { readonly [Name in Texts[Key]["values"]]: Name extends "count" ? number : TextValue }];

/** The names of the spans that a text marks, as "terms" in "<terms>Terms of Service</terms>". */
export type TagsOf<Key extends TextKey> = TagsIn<Texts[Key]["text"]>;

type Translated<Branch> = {
  readonly [Name in keyof Branch]?: Branch[Name] extends string ? string : Translated<Branch[Name]>;
} & {
  readonly [Name in keyof Branch & `${string}_other` as `${FamilyOf<Name>}_${"few" | "many"}`]?: string;
};

/** The texts of one language, with its own plural forms. What it lacks shows in English. */
export type TextCatalogue = Translated<typeof en>;
