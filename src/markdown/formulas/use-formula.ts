import { useEffect, useState } from "react";

import { loadCode } from "@/utils/lazy-view";

import { claimTime, runLater, startQueue } from "./formula-queue";
import { knownFormula, typeset, type TypesetFormula } from "./typeset";

let mathjax: typeof import("./mathjax") | undefined;
let isLoading = false;

/** MathJax is half a megabyte, so it is loaded with the first formula. */
function loadMathjax(): void {
  if (isLoading) return;
  isLoading = true;
  void loadCode(() => import("./mathjax")).then((code) => {
    mathjax = code;
    startQueue();
  });
}

type FoundFormula = {
  /** Null if it can't be drawn, undefined while it waits to be typeset. */
  formula: TypesetFormula | null | undefined;
  /** Many formulas at once have to wait for each other, also those whose size is known. */
  isDrawn: boolean;
};

function findFormula(tex: string, isDisplay: boolean): FoundFormula {
  return mathjax && claimTime()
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
