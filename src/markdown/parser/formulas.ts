import type { ForwardSearch } from "./forward-search";
import { matchAt } from "./match-at";

export type Formula = { text: string; isDisplay: boolean; end: number };

const isEscaped = (text: string, index: number): boolean => {
  let start = index;
  while (text[start - 1] === "\\") start--;
  return (index - start) % 2 === 1;
};

/** A dollar sign next to one of these is part of a price or a name: "60$", "$HOME/bin:$PATH". */
const LETTER_OR_DIGIT = /[\p{L}\p{N}]/u;
/** Letters of languages without spaces may stand next to a formula. */
const CJK_LETTER = /[\u1100-\u11ff\u2e80-\ud7ff\uf900-\ufaff]/;
const isLetterOrDigit = (character: string | undefined) =>
  character !== undefined && LETTER_OR_DIGIT.test(character) && !CJK_LETTER.test(character);

/** A suffix that may follow a formula directly: "the $n$th". */
const SUFFIX = /(?:st|nd|rd|th|s|D)(?![\p{L}\p{N}])/uy;

/** A formula that may stand within a word: "CO$_2$", "25$^\circ$C". */
const WITHIN_WORD = /\$((?:\\[a-zA-Z]|[\^_][^$\s])[^$\s]*)\$/y;

function canEndAt(text: string, end: number): boolean {
  return (!isLetterOrDigit(text[end]) && text[end] !== "{") || matchAt(SUFFIX, text, end) !== null;
}

/** Whether escaped brackets hold plain text, "\[optional\]", not a formula. */
export const isBracketedText = (text: string): boolean => /^\\\[(?:\d+|\p{L}[\p{L}\p{N} .,'’-]+)$/u.test(text);

/** An amount followed by text: "5 for one, 10 for two". */
const PRICE = /^\d[\d.,]*(?:[kKmMbB]|\+)?(?:\s*[-–/]\s*\S+)?\s+\p{L}{2,}/u;

/** What follows a price range: "$$ • Pizza", "($$) is", "$$–$$$", "$$ 4.5 ★", "$$ **Katz's**", "$3–4k". */
const AFTER_PRICE = /^\s*(?:[•·;,!?)]|:(?!=)|\.(?!\d)|[–—](?:\s|$))|^\s+-\s|(?:^|\s)\*\*\S|\d–\d|[★☆⭐]|:\/\/|\$\$/;
/** What comes before the next price: "$$ Pizza ($$)", "$10-$15", "$20 ~~$25~~". */
const BEFORE_PRICE = /(?:[•·–—(]|~~|\d ?[-/])\s*$/;
const TEX_CHARACTER = /[\\^_{}]|\S\s*=/;
const COMMAND = /\\[a-zA-Z]/;
/** A word that isn't part of a formula, as "AB" for a length or "sin(" for a function may be. */
const PLAIN_WORD = /(?<!\p{L})(?!\p{Lu}+(?!\p{L}))\p{L}{2,}(?![\p{L}(])/u;
const TWO_WORDS = /(?<!\p{L})\p{L}{2,}\s+\p{L}{2,}/u;

/** Whether the text after a dollar sign, as far as it goes, is the beginning of a formula. */
export function beginsFormula(content: string): boolean {
  if (content.trim() === "" || AFTER_PRICE.test(content)) return false;
  const isPadded = /^\s|\s$/.test(content);
  return TEX_CHARACTER.test(content) || !(isPadded ? PLAIN_WORD : TWO_WORDS).test(content);
}

/** Whether the text between dollar signs is a formula, not text between two prices. */
export const isFormula = (content: string): boolean => !BEFORE_PRICE.test(content) && beginsFormula(content);

/** "n", "a + b > c" or "f(x)", but not "a 10" between two prices: "5 $ a 10 $" means from five to ten in Spanish. */
const PLAIN_FORMULA = /^\s*(?![a-z]\s+\d)(?=[a-zA-Zα-ωΑ-Ω([|]).*[\p{L}\p{N})\]|'!]\s*$/u;
/** In "5 $ (6 $ with tax)", the first dollar sign belongs to the amount before it. */
const AMOUNT_BEFORE = /\d\s$/;

/** With spaces inside the dollar signs, only clear cases are formulas: "pay $ 5 or $ 6" is none. */
function isPaddedFormula(content: string, before: string): boolean {
  if (!/^[ \t](?!\d[\d.,]*\s).*[ \t]$/.test(content) || !isFormula(content)) return false;
  if (COMMAND.test(content)) return true;
  return (
    !PLAIN_WORD.test(content) &&
    (TEX_CHARACTER.test(content) || (PLAIN_FORMULA.test(content) && !AMOUNT_BEFORE.test(before)))
  );
}

function readDollars(text: string, start: number, findNext: ForwardSearch): Formula | undefined {
  if (text[start + 1] === "$") {
    const end = findNext("$$", start + 2);
    const content = text.slice(start + 2, end);
    return end > 0 && text[end + 2] !== "$" && !content.includes("$") && isFormula(content)
      ? { text: content.trim(), isDisplay: true, end: end + 2 }
      : undefined;
  }
  const withinWord = matchAt(WITHIN_WORD, text, start);
  if (withinWord) return { text: withinWord[1]!, isDisplay: false, end: start + withinWord[0].length };
  if (isLetterOrDigit(text[start - 1])) return undefined;
  let end = findNext("$", start + 1);
  while (end > 0 && isEscaped(text, end)) end = findNext("$", end + 1);
  // In "($5) CO$_2$", the second dollar sign begins a formula.
  if (end < 0 || !canEndAt(text, end + 1) || matchAt(WITHIN_WORD, text, end)) return undefined;
  const content = text.slice(start + 1, end);
  const isFormulaText = /^\s|\s$/.test(content)
    ? isPaddedFormula(content, text.slice(Math.max(0, start - 2), start))
    : isFormula(content) && !PRICE.test(content) && !content.includes("\n\n");
  return isFormulaText ? { text: content.trim(), isDisplay: false, end: end + 1 } : undefined;
}

/** Reads the formula that begins with a dollar sign or backslash at a position. */
export function readFormula(text: string, start: number, findNext: ForwardSearch): Formula | undefined {
  if (text[start] === "$") return readDollars(text, start, findNext);
  const isDisplay = text[start + 1] === "[";
  const end = findNext(isDisplay ? "\\]" : "\\)", start + 2);
  const content = text.slice(start + 2, end);
  if (end < 0 || content.trim() === "" || isBracketedText(text.slice(start, end))) return undefined;
  return { text: content.trim(), isDisplay, end: end + 2 };
}

/** Too little text after "$$" to tell whether it is a formula. */
const UNDECIDED = /^\s*\p{L}?\s*$/u;

/** A variable and what is done with it: "x = 5", "f(". */
const VARIABLE = /^\p{L}\s*[=<>+\-*/^_(|']/u;

/** Whether the text after a single dollar sign can only be a formula. After a price, another dollar sign may follow. */
function isClearlyFormula(content: string): boolean {
  if (PRICE.test(content) || /(?<!\\)\$/.test(content)) return false;
  const [start = ""] = content.split(/\\[a-zA-Z]|(?<!\[)\^|^_[\d{]/, 1);
  const hasTex = start.length < content.length && !TWO_WORDS.test(start) && (start === " " || !/^\s/.test(start));
  return (hasTex || VARIABLE.test(content)) && beginsFormula(content);
}

/** The formula that has only begun at the end of a streaming text. */
export function readPartialFormula(text: string, start: number): string | undefined {
  if (text[start] === "\\") return text.slice(start + 2);
  if (text.startsWith("$$", start)) {
    const content = text.slice(start + 2);
    if (UNDECIDED.test(content)) return "";
    return beginsFormula(content) ? content : undefined;
  }
  const content = text.slice(start + 1);
  return isClearlyFormula(content) ? content : undefined;
}
