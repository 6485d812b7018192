import { useEffect, useState } from "react";

import { loadCode } from "@/utils/lazy-view";

import { knownFormula, typeset, type TypesetFormula } from "./typeset";

/** After this time, the other formulas wait until the app has done what else is due. */
const SLICE_MS = 8;
/** What a task changes is drawn after the slice, so there must not be many. */
const MOST_IN_SLICE = 8;

let mathjax: typeof import("./mathjax") | undefined;
let isLoading = false;
let sliceEnd: number | undefined;

/** The tasks of formulas that wait. */
const waiting = new Set<() => void>();
/** Those that have come since the last slice, in the order of the text. */
const added = new Set<() => void>();

/** Whether formulas may still change the heights of texts. */
export const areFormulasWaiting = () => waiting.size > 0 || added.size > 0;

/** MathJax is half a megabyte, so it is loaded with the first formula. */
function loadMathjax(): void {
  if (isLoading) return;
  isLoading = true;
  void loadCode(() => import("./mathjax")).then((code) => {
    mathjax = code;
    runWaiting();
  });
}

/** Whether there is time for another formula before the app does something else. */
function isTimeLeft(): boolean {
  if (sliceEnd === undefined) {
    sliceEnd = performance.now() + SLICE_MS;
    setTimeout(runWaiting);
  }
  return performance.now() < sliceEnd;
}

function runWaiting(): void {
  sliceEnd = undefined;
  // A chat opens at its end, so the last formula of a text is the first to be seen.
  for (const task of [...added].reverse()) waiting.add(task);
  added.clear();
  let count = 0;
  for (const task of waiting) {
    if (!mathjax || !isTimeLeft() || ++count > MOST_IN_SLICE) return;
    waiting.delete(task);
    task();
  }
}

/** Runs a task when there is time for it. Returns a function that withdraws it. */
function runLater(task: () => void): () => void {
  added.add(task);
  if (mathjax) isTimeLeft();
  return () => {
    waiting.delete(task);
    added.delete(task);
  };
}

type FoundFormula = {
  /** Null if it can't be drawn, undefined while it waits to be typeset. */
  formula: TypesetFormula | null | undefined;
  /** Many formulas at once have to wait for each other, also those whose size is known. */
  isDrawn: boolean;
};

function findFormula(tex: string, isDisplay: boolean): FoundFormula {
  return mathjax && isTimeLeft()
    ? { formula: typeset(mathjax.toSvg, tex, isDisplay), isDrawn: true }
    : { formula: knownFormula(tex, isDisplay), isDrawn: false };
}

export function useFormula(tex: string, isDisplay: boolean, isUnfinished = false): FoundFormula {
  const wanted = isUnfinished ? null : tex;
  const find = () => ({
    tex: wanted,
    ...(wanted === null ? { formula: null, isDrawn: true } : findFormula(wanted, isDisplay)),
  });
  // Kept here, since the cache may forget a formula that is still on the screen.
  const [{ tex: found, formula, isDrawn }, setFound] = useState(find);
  if (found !== wanted) setFound(find());

  useEffect(loadMathjax, []);
  useEffect(() => {
    if (isDrawn || wanted === null) return;
    return runLater(() =>
      setFound({ tex: wanted, formula: typeset(mathjax!.toSvg, wanted, isDisplay), isDrawn: true }),
    );
  }, [isDrawn, wanted, isDisplay]);
  return { formula, isDrawn };
}
