import { cloneElement, type ReactElement, type ReactNode } from "react";

import type { TagsOf, TextKey, ValuesFor } from "./catalogue";
import { useText } from "./i18n";

type RichTextProps<Key extends TextKey> = {
  text: Key;
  /** An element for each tag of the text; it gets the tagged words as its children. */
  tags: { readonly [Tag in TagsOf<Key>]: ReactElement<{ children?: ReactNode }> };
} & (ValuesFor<Key> extends [] ? { values?: undefined } : { values: ValuesFor<Key>[0] });

/**
 * A text with marked spans, to stand inside a text element:
 * `<Text><RichText text="auth.noAccount" tags={{ link: <Text weight="semibold" /> }} /></Text>`
 */
export function RichText<Key extends TextKey>({ text, tags, values }: RichTextProps<Key>): ReactNode {
  const t = useText();
  const elements: Readonly<Record<string, ReactElement<{ children?: ReactNode }>>> = tags;
  const content = t(text, ...((values ? [values] : []) as ValuesFor<Key>));
  // The two groups of the pattern make every span three pieces: the words before it, its tag and its own words.
  const pieces = content.split(new RegExp(`<(${Object.keys(elements).join("|")})>([^]*?)</\\1>`));
  return pieces.map((piece, index) => {
    if (index % 3 === 0) return piece;
    const element = index % 3 === 2 && elements[pieces[index - 1] ?? ""];
    return element ? cloneElement(element, { key: index }, piece) : null;
  });
}
