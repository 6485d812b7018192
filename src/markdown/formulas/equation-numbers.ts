/** Nobody reads a longer one, so it is shown as it is written. */
export const LONGEST_FORMULA = 5000;

/** The names of lines serve a whole document. */
const LABELS = /\\label\s*\{[^{}]*\}|\\(?:notag|nonumber)(?![a-zA-Z])/g;
const NUMBER = /\s?\\tag\s*(\*\s*)?\{((?:[^{}]|\{[^{}]*\})*)\}\s*([.,;:]?)/g;
/** Lines that stand in columns, of which their numbers become one more. */
const COLUMNS = /\\begin\{(?:align|eqnarray|split)/;
/** A mark behind several lines belongs to the last of them. */
const STOP_BEHIND_LINES = /(\s?(?:\\end\{(?:align|equation|gather|split)[a-z]*\*?\}\s*)+)([.,;:])\s*$/;

/** Writes a formula's numbers behind its lines, where they are drawn like the rest. */
export function inlineEquationNumbers(tex: string): string {
  const gap = COLUMNS.test(tex) ? " && " : "\\qquad ";
  return tex
    .replace(LABELS, "")
    .replace(STOP_BEHIND_LINES, "$2$1")
    .replace(
      NUMBER,
      (_tag, isBare: string | undefined, number: string, stop: string) =>
        `${stop}${gap}\\text{${isBare ? number : `(${number})`}}`,
    );
}
