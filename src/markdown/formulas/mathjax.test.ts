/*
 * Draws formulas with toSvg and checks the SVG, mostly after readSvg has read it. Ordinary
 * formulas must be drawn, with their lines, fonts and widths right, while excessive ones must be
 * refused quickly. All of them go through the same MathJax page, so a failed formula could affect
 * the next.
 */
import { cpuTime } from "@/utils/test-support";

import { inlineEquationNumbers } from "./equation-numbers";
import { toSvg } from "./mathjax";
import { readSvg } from "./typeset";

jest.mock("@/utils/lazy-view", () => ({}));

test.each([
  "E = mc^2 \\tag{1}",
  "x = 1 \\label{eq:a}",
  "x = 2 \\label{eq:a} \\tag*{$\\ast$}",
  "\\begin{equation} x \\tag{2.1} \\end{equation}",
  "\\begin{align} a &= b \\tag{3} \\\\ c &= d \\notag \\end{align}.",
  "1000\\,€ \\cdot 1{,}05^3 + 5₹",
  "\\text{max_value, instead of 10\\% or 10%, in k\\Omega}",
  "\\eqref{eq:a} \\ref{eq:a}",
  "\\begin{aligned} a &= b \\tag{4} \\\\ c &= d \\tag{5} \\end{aligned}",
])("%s can be drawn", (tex) => {
  // toSvg throws TeX errors instead of drawing them, so a formula that can't be read fails here.
  const { xml, width, height } = readSvg(toSvg(inlineEquationNumbers(tex), true));
  expect(Math.min(width, height)).toBeGreaterThan(0.5);
  // MathJax draws a reference as a link, which react-native-svg leaves out.
  expect(xml).not.toContain("<a ");
});

test("the lines and the frame of a table are drawn as lines", () => {
  const { xml } = readSvg(
    toSvg("\\begin{array}{|c|c|} \\hline a & b \\\\ \\hline c & d \\\\ \\hline \\end{array}", true),
  );
  // The frame counts once. With one line between the columns and one between the rows, that makes
  // three.
  const lines = xml.match(/<(?:line|rect) [^>]*>/g);
  expect(lines).toHaveLength(3);
  lines?.forEach((line) => expect(line).toMatch(/fill="none" stroke-width="70"/));
});

test("a word with letters that MathJax's font lacks is drawn as a whole", () => {
  const { xml } = readSvg(toSvg("\\text{Größe} = \\textbf{путь}", true));
  expect(xml.match(/<text [^>]*font-family="serif"[^>]*>[^<]*/g)?.map((text) => text.split(">")[1])).toEqual([
    "Größe",
    "путь",
  ]);
  expect(xml.match(/font-weight="bold"[^>]*>[^<]*/g)).toEqual([expect.stringContaining("путь")]);
});

test.each([
  // As wide as they are in Android's serif font.
  { word: "Größe", width: 2.94 },
  { word: "Мощность", width: 5.36 },
  { word: "Ширина", width: 4.32 },
  { word: "MÄRKÖ", width: 3.72 },
  { word: "ความเร็ว", width: 3.39 },
  { word: "速度", width: 2 },
])("there is room for the whole word $word, and not much more", ({ word, width }) => {
  // The box has 1000 units per em. For "Größe", the letter widths add up to 0.72 + 0.36 + 3 × 0.62
  // = 2.94. A ratio below 1 would cut off the edges of the word.
  const [, drawn] = /viewBox="0 \S+ (\d+)/.exec(toSvg(`\\text{${word}}`, true)) ?? [];
  expect(Number(drawn) / 1000 / width).toBeGreaterThanOrEqual(1);
  expect(Number(drawn) / 1000 / width).toBeLessThan(1.1);
});

/**
 * The command must end with its opening brace: two levels of "\pmb{" give "\pmb{\pmb{x}}".
 */
const nest = (command: string, levels: number) => command.repeat(levels) + "x" + "}".repeat(levels);

// Doubling at each of 24 levels would mean about 16.8 million passes, but the first formula has
// 337 characters and so gets 200 + 5 × 337 = 1885 steps.
test.each([
  { name: "arrows within arrows", tex: nest("\\xrightarrow{", 24) },
  { name: "bold within bold", tex: nest("\\pmb{", 16) },
  { name: "arrows below arrows", tex: `${"\\stackrel{".repeat(30)}x${"}{\\rightarrow}".repeat(30)}` },
  { name: "sizes within sizes", tex: "\\tiny ".repeat(700) },
  { name: "a box larger than any screen", tex: "\\rule{5000em}{5000em}" },
  { name: "a long thin line", tex: "\\rule{5000em}{0.1em}" },
])("$name can neither block nor crash the app", ({ tex }) => {
  expect(cpuTime(() => expect(() => readSvg(toSvg(tex, true))).toThrow(RangeError))).toBeLessThan(3000);
  // An error leaves the counters of steps and nesting where they were. This shows that the next
  // call starts afresh.
  expect(readSvg(toSvg("x", true)).width).toBeGreaterThan(0.2);
});
