/*
 * Typesets tagged and labelled formulas with the real MathJax and checks that readSvg finds a
 * usable size in each SVG.
 */
import { arrangeLines } from "./formula-lines";
import { readSvg } from "./typeset";
import { toSvg } from "./typesetter";

jest.mock("@/utils/lazy-view", () => ({}));

test.each([
  "E = mc^2 \\tag{1}",
  "x = 1 \\label{eq:a}",
  "x = 2 \\label{eq:a} \\tag*{$\\ast$}",
  "\\begin{equation} x \\tag{2.1} \\end{equation}",
  "\\begin{align} a &= b \\tag{3} \\\\ c &= d \\notag \\end{align}.",
  "\\begin{aligned} a &= b \\tag{4} \\\\ c &= d \\tag{5} \\end{aligned}",
])("%s is drawn in a size of its own", (tex) => {
  const { width, height } = readSvg(toSvg(arrangeLines(tex), true));
  // A length that isn't given in "ex", such as a percentage, is read as 0 and fails here.
  expect(Math.min(width, height)).toBeGreaterThan(0.5);
});
