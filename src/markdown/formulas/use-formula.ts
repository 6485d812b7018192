import { useEffect, useSyncExternalStore } from "react";

import { loadCode } from "@/utils/lazy-view";

import { inlineEquationNumbers, LONGEST_FORMULA } from "./equation-numbers";

/** A drawn formula, with lengths in shares of the type size. */
export type TypesetFormula = { xml: string; width: number; height: number; /** Below the line. */ depth: number };

type ToSvg = (tex: string, isDisplay: boolean) => string;

const MOST_KEPT = 500;
/** In type sizes. Android draws a formula into a bitmap, and a huge one ends the app. */
const LONGEST_SIDE = 150;
const LARGEST_AREA = 2000;
/** The height of a small letter, in which the drawn sizes are given. The text's own letters are a little higher. */
const EX = 0.47;

const formulas = new Map<string, TypesetFormula | null>();
const listeners = new Set<() => void>();
let toSvg: ToSvg | undefined;
let isLoading = false;

/** The mathjax is half a megabyte, so it comes with the first formula. */
function load(): void {
  if (isLoading) return;
  isLoading = true;
  void loadCode(() => import("./mathjax")).then((mathjax) => {
    toSvg = mathjax.toSvg;
    listeners.forEach((listener) => listener());
  });
}

/** Throws when the formula is larger than a screen can use. */
export function readSvg(svg: string): TypesetFormula {
  const length = (pattern: RegExp) => EX * Number(pattern.exec(svg)?.[1] ?? 0);
  const [width, height] = [length(/width="([\d.]+)ex"/), length(/height="([\d.]+)ex"/)];
  if (Math.max(width, height) > LONGEST_SIDE || width * height > LARGEST_AREA) {
    throw new RangeError("The formula is too large");
  }
  return {
    xml: svg.replace(/ (?:data-[\w-]+|style|role|focusable)="[^"]*"/g, ""),
    width,
    height,
    depth: -length(/vertical-align: (-?[\d.]+)ex/),
  };
}

/** Each formula is drawn once. One that can't be read is null. */
function typeset(draw: ToSvg, tex: string, isDisplay: boolean): TypesetFormula | null {
  const key = `${isDisplay} ${tex}`;
  const known = formulas.get(key);
  if (known !== undefined) return known;
  let formula: TypesetFormula | null = null;
  try {
    if (tex.length <= LONGEST_FORMULA) formula = readSvg(draw(inlineEquationNumbers(tex), isDisplay));
  } catch {
    // Its source is shown in its place.
  }
  if (formulas.size >= MOST_KEPT) formulas.delete(formulas.keys().next().value!);
  formulas.set(key, formula);
  return formula;
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** The drawn formula, or null for as long as only its source can be shown. */
export function useFormula(tex: string, isDisplay: boolean, isUnfinished = false): TypesetFormula | null {
  const draw = useSyncExternalStore(subscribe, () => toSvg);
  useEffect(load, []);
  return draw && !isUnfinished ? typeset(draw, tex, isDisplay) : null;
}
