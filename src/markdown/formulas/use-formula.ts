import { useEffect, useState } from "react";

import { loadCode } from "@/utils/lazy-view";

import { knownFormula, typeset, type TypesetFormula } from "./typeset";

/** Null if it can't be drawn. */
type Formula = TypesetFormula | null;

type Request = { tex: string; isDisplay: boolean; onTypeset: (formula: Formula) => void };

/** After this time, the other formulas wait until the app has done what else is due. */
const SLICE_MS = 8;

let mathjax: typeof import("./mathjax") | undefined;
let isLoading = false;
let sliceEnd: number | undefined;

const waiting = new Set<Request>();
/** The formulas that have come since the last slice, in the order of the text. */
const added = new Set<Request>();

/** Whether texts on the screen may still change their height because of formulas. */
export const areFormulasWaiting = () => waiting.size > 0 || added.size > 0;

/** MathJax is half a megabyte, so it is loaded with the first formula. */
function loadMathjax(): void {
  if (isLoading) return;
  isLoading = true;
  void loadCode(() => import("./mathjax")).then((code) => {
    mathjax = code;
    typesetWaiting();
  });
}

/** Whether there is time for another formula before the app does something else. */
function isTimeLeft(): boolean {
  if (sliceEnd === undefined) {
    sliceEnd = performance.now() + SLICE_MS;
    setTimeout(typesetWaiting);
  }
  return performance.now() < sliceEnd;
}

function typesetWaiting(): void {
  sliceEnd = undefined;
  // A chat opens at its end, so the last formula of a text is the first to be seen.
  for (const request of [...added].reverse()) waiting.add(request);
  added.clear();
  for (const request of waiting) {
    if (!mathjax || !isTimeLeft()) return;
    waiting.delete(request);
    request.onTypeset(typeset(mathjax.toSvg, request.tex, request.isDisplay));
  }
}

/** Returns a function that withdraws the request. */
function requestFormula(request: Request): () => void {
  added.add(request);
  if (mathjax) isTimeLeft();
  return () => {
    waiting.delete(request);
    added.delete(request);
  };
}

/** Typesets the formula now if it is known, or if there is time. */
function findFormula(tex: string, isDisplay: boolean): Formula | undefined {
  const known = knownFormula(tex, isDisplay);
  return known === undefined && mathjax && isTimeLeft() ? typeset(mathjax.toSvg, tex, isDisplay) : known;
}

/** The typeset formula, null if it can't be drawn, or undefined while it waits. */
export function useFormula(tex: string, isDisplay: boolean, isUnfinished = false): Formula | undefined {
  const wanted = isUnfinished ? null : tex;
  const find = () => ({ tex: wanted, formula: wanted === null ? null : findFormula(wanted, isDisplay) });
  // Kept here, since the cache may forget a formula that is still on the screen.
  const [{ tex: found, formula }, setFound] = useState(find);
  if (found !== wanted) setFound(find());

  useEffect(loadMathjax, []);
  const isWaiting = formula === undefined;
  useEffect(() => {
    if (!isWaiting || wanted === null) return;
    return requestFormula({
      tex: wanted,
      isDisplay,
      onTypeset: (typesetFormula) => setFound({ tex: wanted, formula: typesetFormula }),
    });
  }, [isWaiting, wanted, isDisplay]);
  return formula;
}
