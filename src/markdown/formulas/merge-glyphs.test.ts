/*
 * Parses small drawings, lets mergeGlyphs change the parsed group in place, and compares the
 * attribute values of the elements that are left. The outlines below are the relative forms of
 * GLYPH, and the cases put the place where each starts in front.
 */
import { liteAdaptor } from "mathjax-full/js/adaptors/liteAdaptor.js";

import { mergeGlyphs } from "./merge-glyphs";

const adaptor = liteAdaptor();

const GLYPH = '<path data-c="41" d="M10 20Q30 40 50 20T90 20V0ZM20 10H30L20 5Z"></path>';
/**
 * Z takes the pen back to 10 20, so the M20 10 after it becomes m10 -10.
 */
const OUTLINE = "m10 20q20 20 40 0t40 0v-20zm10 -10h10l-10 -5z";
const SMALL_OUTLINE = "m5 10q10 10 20 0t20 0v-10zm5 -5h5l-5 -2.5z";
const BAR = '<rect width="50" height="60" x="1" y="220"></rect>';
const RED = `<g fill="red">${GLYPH}</g>`;
const STRETCHED = '<path transform="scale(1,2.5)" d="M0 0V9Z"></path>';

// In the nested case the inner translation comes before its scale, so it isn't halved: 100 + 20 =
// 120 and 10 + 4 = 14.
test.each([
  ["side by side", `${GLYPH}<g transform="translate(100,-5)">${GLYPH}</g>`, [`M0 0${OUTLINE}M100 -5${OUTLINE}`]],
  [
    "in a small group within another",
    `<g transform="translate(100,10)"><g transform="translate(20 4) scale(0.5)">${GLYPH}</g></g>`,
    [`M120 14${SMALL_OUTLINE}`],
  ],
  ["above a bar", `<g transform="translate(7,0)">${GLYPH}${BAR}</g>`, [`M7 0${OUTLINE}M8 220v60h50v-60z`]],
  ["beside one in colour", GLYPH + RED + GLYPH, [`M0 0${OUTLINE}`, "red", `M0 0${OUTLINE}`, `M0 0${OUTLINE}`]],
  ["beside one that is stretched", GLYPH + STRETCHED, [`M0 0${OUTLINE}`, "scale(1,2.5)", "M0 0V9Z"]],
])("glyphs become one shape: %s", (_name, drawing, shapes) => {
  const group = adaptor.body(adaptor.parse(drawing, "text/html"));
  mergeGlyphs(group);
  const found = adaptor.innerHTML(group).matchAll(/ (?:d|fill|transform)="([^"]*)"/g);
  expect([...found].map(([, value]) => value)).toEqual(shapes);
});
