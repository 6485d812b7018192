import type { ForwardSearch } from "./forward-search";

export type Formula = { text: string; isDisplay: boolean; end: number };

const isEscaped = (text: string, index: number): boolean => {
  let start = index;
  while (text[start - 1] === "\\") start--;
  return (index - start) % 2 === 1;
};

/** Letters and digits beside a dollar sign make it a price or a name: "60$", "$HOME/bin:$PATH". */
const WORD = /[\p{L}\p{N}]/u;
const LETTER_OF_SENTENCE = /[\u1100-\u11ff\u2e80-\ud7ff\uf900-\ufaff]/;
const isWord = (character: string | undefined) =>
  character !== undefined && WORD.test(character) && !LETTER_OF_SENTENCE.test(character);

/** "the $n$th" */
const ENDING = /(?:st|nd|rd|th|s|D)(?![\p{L}\p{N}])/uy;

function mayFollow(text: string, end: number): boolean {
  ENDING.lastIndex = end;
  return (!isWord(text[end]) && text[end] !== "{") || ENDING.test(text);
}

/** Brackets with words in them, "\\[optional\\]", are only kept from being a link. */
export const isBracketedText = (text: string): boolean => /^\\\[(?:\d+|\p{L}[\p{L}\p{N} .,'’-]+)$/u.test(text);

/** An amount that goes on in words: "5 for one, 10 for two". */
const PRICE = /^\d[\d.,]*(?:[kKmMbB]|\+)?(?:\s*[-–/]\s*\S+)?\s+\p{L}{2,}/u;

/** What stands beside the signs of a price range: "$$ • Pizza", "($$) is", "$$–$$$", "$$ 4.5 ★", "**Katz's** $$". */
const BESIDE_PRICE =
  /^\s*(?:[•·;,!?)]|:(?!=)|\.(?!\d)|[–—](?:\s|$))|^\s+-\s|[•·–—(]\s*$|(?:^|\s)\*\*\S|[★☆⭐]|:\/\/|\$\$/;
const TEX_SIGN = /[\\^_{}]|\S\s*=/;
const COMMAND = /\\[a-zA-Z]/;
/** Capitals alone name points and lengths, and a word before a bracket a function. */
const PLAIN_WORD = /(?!\p{Lu}+(?!\p{L}))\p{L}{2,}(?![\p{L}(])/u;
const WORDS = /\p{L}{2,}\s+\p{L}{2,}/u;

/** Whether what stands between dollar signs, or behind them so far, is a formula. If not, they are a price. */
export function isFormula(content: string): boolean {
  if (content.trim() === "" || BESIDE_PRICE.test(content)) return false;
  const isPadded = /^\s|\s$/.test(content);
  return TEX_SIGN.test(content) || !(isPadded ? PLAIN_WORD : WORDS).test(content);
}

/** Between single signs and blanks, as in "pay $ 5 or $ 6", only what can be nothing else is a formula. */
const isPaddedFormula = (content: string): boolean =>
  /^[ \t](?!\d[\d.,]*\s).*[ \t]$/.test(content) &&
  isFormula(content) &&
  (COMMAND.test(content) || (TEX_SIGN.test(content) && !PLAIN_WORD.test(content)));

function readDollars(text: string, start: number, findNext: ForwardSearch): Formula | undefined {
  if (text[start + 1] === "$") {
    const end = findNext("$$", start + 2);
    const content = text.slice(start + 2, end);
    return end > 0 && text[end + 2] !== "$" && !content.includes("$") && isFormula(content)
      ? { text: content.trim(), isDisplay: true, end: end + 2 }
      : undefined;
  }
  if (isWord(text[start - 1])) return undefined;
  let end = findNext("$", start + 1);
  while (end > 0 && isEscaped(text, end)) end = findNext("$", end + 1);
  if (end < 0 || !mayFollow(text, end + 1)) return undefined;
  const content = text.slice(start + 1, end);
  const isRead = /^\s|\s$/.test(content)
    ? isPaddedFormula(content)
    : isFormula(content) && !PRICE.test(content) && !content.includes("\n\n");
  return isRead ? { text: content.trim(), isDisplay: false, end: end + 1 } : undefined;
}

/** Reads the formula that begins with the dollar sign or the backslash at a place. */
export function readFormula(text: string, start: number, findNext: ForwardSearch): Formula | undefined {
  if (text[start] === "$") return readDollars(text, start, findNext);
  const isDisplay = text[start + 1] === "[";
  const end = findNext(isDisplay ? "\\]" : "\\)", start + 2);
  const content = text.slice(start + 2, end);
  if (end < 0 || content.trim() === "" || isBracketedText(text.slice(start, end))) return undefined;
  return { text: content.trim(), isDisplay, end: end + 2 };
}

/** Between "$$" and the first word, nothing tells yet whether a formula follows. */
const UNDECIDED = /^\s*\p{L}?\s*$/u;

/** What may be the beginning of a formula. A single dollar sign may be a price, so only clear cases count. */
export function readPartialFormula(text: string, start: number): string | undefined {
  if (text[start] === "\\") return text.slice(start + 2);
  if (text.startsWith("$$", start)) {
    const content = text.slice(start + 2);
    if (UNDECIDED.test(content)) return "";
    return isFormula(content) ? content : undefined;
  }
  const content = text.slice(start + 1);
  const isClear = /^[^\s$\d]/.test(content) ? /[\\^_{]/.test(content) : /^[ \t]\\[a-zA-Z]/.test(content);
  return isClear && isFormula(content) ? content : undefined;
}
