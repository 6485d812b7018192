import type { en } from "./en";

type PluralForm = "one" | "few" | "many" | "other";

/** The name without its plural form: "daysAgo" for "daysAgo_one" and "daysAgo_other". */
type FamilyOf<Name extends string> = Name extends `${infer Family}_${PluralForm}` ? Family : Name;

/** All texts in a part of the catalogue, with their keys and the names of their placeholders. */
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

/** The path of a text, such as "common.cancel", without its plural form. */
export type TextKey = keyof Texts;

export type TextValue = string | number;
export type TextValues = Readonly<Record<string, TextValue | undefined>>;

/** The arguments after the key: a value for each placeholder of the text, or nothing if it has none. */
export type ValuesFor<Key extends TextKey> = [TextKey] extends [Key]
  ? [values?: TextValues]
  : [Texts[Key]["values"]] extends [never]
    ? []
    : [values: { readonly [Name in Texts[Key]["values"]]: Name extends "count" ? number : TextValue }];

/** The names of a text's tags, such as "terms" in "<terms>Terms of Service</terms>". */
export type TagsOf<Key extends TextKey> = TagsIn<Texts[Key]["text"]>;

type Translation<Branch> = {
  readonly [Name in keyof Branch]?: Branch[Name] extends string ? string : Translation<Branch[Name]>;
} & {
  readonly [Name in keyof Branch & `${string}_other` as `${FamilyOf<Name>}_${"few" | "many"}`]?: string;
};

/** The texts of one language, with its own plural forms. Missing texts are shown in English. */
export type TextCatalogue = Translation<typeof en>;
