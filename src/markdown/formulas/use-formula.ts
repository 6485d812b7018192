import { useEffect, useSyncExternalStore } from "react";

import { loadCode } from "@/utils/lazy-view";

import { inlineEquationNumbers, LONGEST_FORMULA } from "./equation-numbers";

/** A formula as SVG. Its lengths are relative to the font size. */
export type TypesetFormula = {
  xml: string;
  width: number;
  height: number;
  /** How far it reaches below the baseline. */ depth: number;
};

type ToSvg = (tex: string, isDisplay: boolean) => string;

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

const formulas = new Map<string, TypesetFormula | null>();
const listeners = new Set<() => void>();
let toSvg: ToSvg | undefined;
let isLoading = false;

/** MathJax is half a megabyte, so it is loaded with the first formula. */
function loadMathjax(): void {
  if (isLoading) return;
  isLoading = true;
  void loadCode(() => import("./mathjax")).then((mathjax) => {
    toSvg = mathjax.toSvg;
    listeners.forEach((listener) => listener());
  });
}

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

/** Draws each formula once. Null stands for one that can't be drawn. */
function typesetCached(draw: ToSvg, tex: string, isDisplay: boolean): TypesetFormula | null {
  const key = `${isDisplay} ${tex}`;
  const known = formulas.get(key);
  if (known !== undefined) return known;
  let formula: TypesetFormula | null = null;
  try {
    if (tex.length <= LONGEST_FORMULA) formula = readSvg(draw(inlineEquationNumbers(tex), isDisplay));
  } catch {
    // The view shows the TeX source instead.
  }
  if (formulas.size >= CACHE_SIZE) formulas.delete(formulas.keys().next().value!);
  formulas.set(key, formula);
  return formula;
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** The drawn formula, or null while, or if, it can't be drawn. */
export function useFormula(tex: string, isDisplay: boolean, isUnfinished = false): TypesetFormula | null {
  const draw = useSyncExternalStore(subscribe, () => toSvg);
  useEffect(loadMathjax, []);
  return draw && !isUnfinished ? typesetCached(draw, tex, isDisplay) : null;
}
