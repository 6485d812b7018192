import type { LiteElement } from "mathjax-full/js/adaptors/lite/Element.js";
import { liteAdaptor } from "mathjax-full/js/adaptors/liteAdaptor.js";
import { AbstractMmlNode } from "mathjax-full/js/core/MmlTree/MmlNode.js";
import { RegisterHTMLHandler } from "mathjax-full/js/handlers/html.js";
import { TeX } from "mathjax-full/js/input/tex.js";
import TexParser from "mathjax-full/js/input/tex/TexParser.js";
import "mathjax-full/js/input/tex/ams/AmsConfiguration.js";
import "mathjax-full/js/input/tex/base/BaseConfiguration.js";
import "mathjax-full/js/input/tex/boldsymbol/BoldsymbolConfiguration.js";
import "mathjax-full/js/input/tex/cancel/CancelConfiguration.js";
import "mathjax-full/js/input/tex/color/ColorConfiguration.js";
import "mathjax-full/js/input/tex/configmacros/ConfigMacrosConfiguration.js";
import "mathjax-full/js/input/tex/gensymb/GensymbConfiguration.js";
import "mathjax-full/js/input/tex/mhchem/MhchemConfiguration.js";
import "mathjax-full/js/input/tex/noundefined/NoUndefinedConfiguration.js";
import "mathjax-full/js/input/tex/textmacros/TextMacrosConfiguration.js";
import { mathjax } from "mathjax-full/js/mathjax.js";
import { SVG } from "mathjax-full/js/output/svg.js";

import "./mathjax-patches";
import { mergeGlyphs } from "./merge-glyphs";

const PACKAGES = [
  "base",
  "ams",
  "boldsymbol",
  "cancel",
  "color",
  "configmacros",
  "gensymb",
  "mhchem",
  "noundefined",
  "textmacros",
];
const MACROS = {
  bm: ["\\boldsymbol{#1}", 1],
  // Each formula is drawn by itself, so MathJax finds no labels.
  ref: ["\\text{#1}", 1],
  eqref: ["\\text{(#1)}", 1],
  R: "\\mathbb{R}",
  N: "\\mathbb{N}",
  Z: "\\mathbb{Z}",
  Q: "\\mathbb{Q}",
};

const STEPS_PER_CHARACTER = 5;
const FREE_STEPS = 200;
const MOST_NESTING = 150;
/** Side by side. More would be wider than any formula that is shown, and MathJax compares each with all others. */
const MOST_PARTS = 1000;
let stepsLeft = 0;
let nesting = 0;

function takeStep(): void {
  if (--stepsLeft < 0) throw new RangeError("The formula takes too many steps for its length");
}

// Commands such as \xrightarrow and \pmb process their content twice. Nested, that doubles with each level, and a short
// formula could block the app for minutes. So the steps of MathJax are limited. And so is the depth of a formula, since
// MathJax looks through all levels below each level.
const { Parse } = TexParser.prototype;
TexParser.prototype.Parse = function () {
  takeStep();
  Parse.call(this);
};
const { setInheritedAttributes } = AbstractMmlNode.prototype;
AbstractMmlNode.prototype.setInheritedAttributes = function (...attributes) {
  takeStep();
  if (++nesting > MOST_NESTING) throw new RangeError("The formula is nested too deeply");
  if (this.childNodes.length > MOST_PARTS) throw new RangeError("The formula is too long");
  setInheritedAttributes.apply(this, attributes);
  nesting--;
};

/** The widths of letters in Android's serif font, relative to its size. The first that match count. */
const LETTER_WIDTHS = [
  { letters: /\p{M}/u, width: 0 },
  { letters: /[\s.,:;()fijlrtI-]/, width: 0.36 },
  { letters: /[mwжмшщыюMWЖМШЩЮ\u2e80-\uffff]|[^\0-\uffff]/u, width: 1 },
  { letters: /[\p{Lu}ийн]/u, width: 0.72 },
  // From Arabic to Thai.
  { letters: /[\u0600-\u0eff]/, width: 0.53 },
  { letters: /./u, width: 0.62 },
];
const letterWidth = (letter: string) => LETTER_WIDTHS.find(({ letters }) => letters.test(letter))?.width ?? 0;

const adaptor = liteAdaptor();
RegisterHTMLHandler(adaptor);

const output = new SVG<LiteElement, unknown, unknown>({ fontCache: "none" });
// MathJax can't measure a text outside a browser. If it is taken for smaller than it is, its edges are cut off.
output.measureTextNode = (node) => ({
  w: [...adaptor.textContent(node)].reduce((sum, letter) => sum + letterWidth(letter), 0),
  h: 0.95,
  d: 0.25,
});

const page = mathjax.document("", {
  InputJax: new TeX({
    packages: PACKAGES,
    macros: MACROS,
    noundefined: { color: "currentColor" },
    formatError: (_input: unknown, error: Error) => {
      throw error;
    },
  }),
  OutputJax: output,
});

/** The font size, and the height of an "x" in MathJax's font. By them, letters of other fonts get the same size. */
const METRICS = { em: 16, ex: 16 * 0.442 };

/** Draws a formula as an SVG text. Throws if it can't be read. */
export function toSvg(tex: string, isDisplay: boolean): string {
  stepsLeft = FREE_STEPS + STEPS_PER_CHARACTER * tex.length;
  nesting = 0;
  const drawing = page.convert(tex, { display: isDisplay, ...METRICS });
  mergeGlyphs(drawing);
  return adaptor.innerHTML(drawing);
}
