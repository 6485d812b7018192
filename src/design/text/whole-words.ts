import type { TextProps } from "react-native";

const HIRAGANA = "ぁ-ゖ";
const KATAKANA = "ァ-ヺー";
const HAN = "々一-龯";

/** Android breaks Korean lines between any two letters, though words have blanks between them. */
const WITHIN_KOREAN_WORD = /(?<=[가-힣])(?=[가-힣])/g;
/** A Japanese word ends before the next letter that isn't hiragana, except behind the polite "お" and "ご". */
const WITHIN_JAPANESE_WORD = new RegExp(
  [
    `(?<=[${HIRAGANA}])(?=[${HIRAGANA}])`,
    `(?<=[${KATAKANA}])(?=[${KATAKANA}${HIRAGANA}])`,
    `(?<=[${HAN}])(?=[${HAN}${HIRAGANA}])`,
    `(?<=(?<![${HIRAGANA}])[おご])(?=[${HAN}])`,
  ].join("|"),
  "g",
);
/** Forbids a line break. Android draws it in every font, unlike the newer U+2060. */
const JOINER = "\uFEFF";

export function joinWords(text: string): string {
  if (/[가-힣]/.test(text)) return text.replace(WITHIN_KOREAN_WORD, JOINER);
  return /[ぁ-ヺ]/.test(text) ? text.replace(WITHIN_JAPANESE_WORD, JOINER) : text;
}

/** Keeps the words of a Korean or Japanese text whole at the end of a line, and the text plain for screen readers. */
export function keepWordsWhole({ children, selectable, ...props }: TextProps): TextProps {
  // Selectable text is left as it is: a copy of it would contain the joiners.
  const joined = typeof children === "string" && !selectable ? joinWords(children) : children;
  if (joined === children) return { ...props, children, selectable };
  return { "aria-label": children as string, ...props, children: joined };
}
