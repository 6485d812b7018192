/*
 * Compares TeX sources with the plain text expected of them, broken and unknown input included.
 * Then it reads one formula at each length it has while it arrives.
 */
import { arrivingFormulaToText, formulaToText } from "./formula-text";

test.each([
  ["E = mc^2", "E = mc²"],
  ["\\frac{-b \\pm \\sqrt{b^2 - 4ac}}{2a}", "(-b ± √(b² - 4ac))/2a"],
  ["x_{i+1} \\leq \\alpha \\cdot \\text{max value}", "xᵢ₊₁ ≤ α · max value"],
  ["e^{i\\pi} + 1 = 0", "e^(iπ) + 1 = 0"],
  ["\\left( \\sum_{k=1}^{n} k \\right)", "( ∑ₖ₌₁ⁿ k )"],
  ["\\begin{aligned} a &= b \\\\ c &= d \\end{aligned}", "a = b\nc = d"],
  ["\\vec{v} \\in \\mathbb{R}^3", "v\u20d7 ∈ ℝ³"],
  ["\\sqrt[3]{8}", "³√8"],
  ["E = mc^2 \\tag{1}.", "E = mc². (1)"],
  ["\\begin{align} a &= b \\label{x} \\tag*{A} \\\\ c &= d \\end{align}.", "a = b A\nc = d."],
  ["5\\,€ \\text{ (10\\%)}", "5 € (10%)"],
  ["A^\\top x = \\boxed{42}", "Aᵀ x = 42"],
  ["\\frac{1}{", "1/"],
  ["\\constructor{a}", "\\constructor{a}"],
  ["}{", ""],
])("reads %s", (source, text) => expect(formulaToText(source)).toBe(text));

// 100,000 characters exceed LONGEST_FORMULA, so the source comes back before the reader meets a
// brace.
test("returns a formula as it is if it is too long", () => {
  const source = "{".repeat(100_000);
  expect(formulaToText(source)).toBe(source);
});

// A source that can't be read comes back as TeX, backslashes included, so this also proves that no
// beginning of the formula makes the reader throw.
test("a formula shows none of its commands while it arrives", () => {
  const source = "\\begin{align*} a &= \\frac{b}{c} \\end{align*}";
  for (let length = 1; length <= source.length; length++)
    expect(arrivingFormulaToText(source.slice(0, length))).not.toMatch(/[\\{}]/);
});
