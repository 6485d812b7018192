import { cloneElement, type ReactElement, type ReactNode } from "react";

import type { TagsOf, TextKey, ValuesFor } from "./catalogue";
import { useText } from "./i18n";

type RichTextProps<Key extends TextKey> = {
  text: Key;
  /** An element for each tag of the text. The tagged text becomes its children. */
  tags: { readonly [Tag in TagsOf<Key>]: ReactElement<{ children?: ReactNode }> };
} & (ValuesFor<Key> extends [] ? { values?: undefined } : { values: ValuesFor<Key>[0] });

/**
 * A text with tags, which are replaced by elements. It has to be inside a text element:
 * `<Text><RichText text="auth.noAccount" tags={{ link: <Text weight="semibold" /> }} /></Text>`
 */
export function RichText<Key extends TextKey>({ text, tags, values }: RichTextProps<Key>): ReactNode {
  const t = useText();
  const elements: Readonly<Record<string, ReactElement<{ children?: ReactNode }>>> = tags;
  const content = t(text, ...((values ? [values] : []) as ValuesFor<Key>));
  // The pattern has two groups, so `split` returns three pieces per tag: the text before it, its name and its content.
  const pieces = content.split(new RegExp(`<(${Object.keys(elements).join("|")})>([^]*?)</\\1>`));
  return pieces.map((piece, index) => {
    if (index % 3 === 0) return piece;
    const element = index % 3 === 2 && elements[pieces[index - 1] ?? ""];
    return element ? cloneElement(element, { key: index }, piece) : null;
  });
}
