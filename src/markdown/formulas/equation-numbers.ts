/** A longer formula is shown as TeX source instead of being drawn. */
export const LONGEST_FORMULA = 5000;

/** Labels and the suppression of numbers only have a meaning in whole TeX documents. */
const LABELS = /\\label\s*\{[^{}]*\}|\\(?:notag|nonumber)(?![a-zA-Z])/g;
const NUMBER = /\s?\\tag\s*(\*\s*)?\{((?:[^{}]|\{[^{}]*\})*)\}\s*([.,;:]?)/g;
/** Environments with columns, where the number becomes a column of its own. */
const COLUMNS = /\\begin\{(?:align|eqnarray|split)/;
/** A punctuation mark after the environment belongs to its last line. */
const PUNCTUATION_AFTER_LINES = /(\s?(?:\\end\{(?:align|equation|gather|split)[a-z]*\*?\}\s*)+)([.,;:])\s*$/;

/**
 * Turns the numbers of equations (\tag) into text at the end of their lines. MathJax would otherwise set them apart.
 */
export function inlineEquationNumbers(tex: string): string {
  const gap = COLUMNS.test(tex) ? " && " : "\\qquad ";
  return tex
    .replace(LABELS, "")
    .replace(PUNCTUATION_AFTER_LINES, "$2$1")
    .replace(
      NUMBER,
      (_tag, isBare: string | undefined, number: string, stop: string) =>
        `${stop}${gap}\\text{${isBare ? number : `(${number})`}}`,
    );
}
