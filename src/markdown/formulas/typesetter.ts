/*
 * Turns TeX into SVG text without a browser, through one MathJax document that is set up when the
 * module loads and shared by all conversions.
 */
import { liteAdaptor } from "mathjax-full/js/adaptors/liteAdaptor.js";
import { RegisterHTMLHandler } from "mathjax-full/js/handlers/html.js";
import { TeX } from "mathjax-full/js/input/tex.js";
import "mathjax-full/js/input/tex/ams/AmsConfiguration.js";
import "mathjax-full/js/input/tex/base/BaseConfiguration.js";
import "mathjax-full/js/input/tex/boldsymbol/BoldsymbolConfiguration.js";
import "mathjax-full/js/input/tex/cancel/CancelConfiguration.js";
import "mathjax-full/js/input/tex/color/ColorConfiguration.js";
import "mathjax-full/js/input/tex/configmacros/ConfigMacrosConfiguration.js";
import "mathjax-full/js/input/tex/gensymb/GensymbConfiguration.js";
import "mathjax-full/js/input/tex/mhchem/MhchemConfiguration.js";
import "mathjax-full/js/input/tex/noundefined/NoUndefinedConfiguration.js";
import { mathjax } from "mathjax-full/js/mathjax.js";
import { SVG } from "mathjax-full/js/output/svg.js";

/**
 * Each name needs its configuration import above, which registers the package with MathJax.
 */
const PACKAGES = ["base", "ams", "boldsymbol", "cancel", "color", "configmacros", "gensymb", "mhchem", "noundefined"];
const MACROS = { bm: ["\\boldsymbol{#1}", 1], R: "\\mathbb{R}", N: "\\mathbb{N}", Z: "\\mathbb{Z}", Q: "\\mathbb{Q}" };

const adaptor = liteAdaptor();
// Has to run before mathjax.document, which looks for a registered handler.
RegisterHTMLHandler(adaptor);

/**
 * Without a font cache, every SVG holds its glyph outlines itself and refers to nothing outside
 * it. Unknown commands don't throw: noundefined shows their names in the colour of the text.
 */
const page = mathjax.document("", {
  InputJax: new TeX({
    packages: PACKAGES,
    macros: MACROS,
    noundefined: { color: "currentColor" },
    // MathJax would otherwise draw the message as the formula. Thrown, it reaches typeset, which
    // remembers null.
    formatError: (_input: unknown, error: Error) => {
      throw error;
    },
  }),
  OutputJax: new SVG({ fontCache: "none" }),
});

/** Draws a formula as an SVG text. Throws if it can't be read. */
export const toSvg = (tex: string, isDisplay: boolean): string =>
  adaptor.innerHTML(page.convert(tex, { display: isDisplay }));
