import { inlineEquationNumbers, LONGEST_FORMULA } from "./equation-numbers";

/** A formula as SVG. Its lengths are relative to the font size. */
export type TypesetFormula = {
  xml: string;
  width: number;
  height: number;
  /** How far it reaches below the baseline. */ depth: number;
};

const CACHE_SIZE = 500;
/** Relative to the font size. Android draws a formula into a bitmap, and a huge one would crash the app. */
const LONGEST_SIDE = 150;
const LARGEST_AREA = 2000;
/** MathJax gives lengths in "ex", the height of an "x". This is its share of the font size. */
const EX = 0.47;

/** The lines and frames of tables. MathJax leaves their look to a style sheet, which an SVG alone doesn't have. */
const TABLE_LINES = / data-(?:line|frame)="\w+"/g;

/** A text in a font of the system, with the look that MathJax gives to the group around it. */
const SYSTEM_TEXT = / style="([^"]*)"([^>]*)><text data-variant="-explicitFont"/g;

/** Reads the size of a formula from its SVG. Throws if it is too large. */
export function readSvg(svg: string): TypesetFormula {
  const length = (pattern: RegExp) => EX * Number(pattern.exec(svg)?.[1] ?? 0);
  const [width, height] = [length(/width="([\d.]+)ex"/), length(/height="([\d.]+)ex"/)];
  if (Math.max(width, height) > LONGEST_SIDE || width * height > LARGEST_AREA) {
    throw new RangeError("The formula is too large");
  }
  return {
    xml: svg
      .replace(TABLE_LINES, ' fill="none" stroke-width="70"')
      .replace(SYSTEM_TEXT, (_, style: string, attributes: string) => {
        return `${attributes}><text ${style.replace(/([\w-]+): (\w+);/g, '$1="$2"')}`;
      })
      .replace(/ (?:data-[\w-]+|style|role|focusable)="[^"]*"/g, ""),
    width,
    height,
    depth: -length(/vertical-align: (-?[\d.]+)ex/),
  };
}

type ToSvg = (tex: string, isDisplay: boolean) => string;

/** The formulas that were typeset last. Null stands for one that can't be. */
const formulas = new Map<string, TypesetFormula | null>();

const keyOf = (tex: string, isDisplay: boolean) => `${isDisplay} ${tex}`;

/** The formula if it has been typeset before. */
export const knownFormula = (tex: string, isDisplay: boolean) => formulas.get(keyOf(tex, isDisplay));

/** Typesets each formula once. */
export function typeset(toSvg: ToSvg, tex: string, isDisplay: boolean): TypesetFormula | null {
  let formula = knownFormula(tex, isDisplay);
  if (formula !== undefined) return formula;
  try {
    formula = tex.length > LONGEST_FORMULA ? null : readSvg(toSvg(inlineEquationNumbers(tex), isDisplay));
  } catch {
    // The view shows the TeX source instead.
    formula = null;
  }
  if (formulas.size >= CACHE_SIZE) formulas.delete(formulas.keys().next().value!);
  formulas.set(keyOf(tex, isDisplay), formula);
  return formula;
}
