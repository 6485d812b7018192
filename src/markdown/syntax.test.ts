import { createBlockParser } from "./block-parser";
import { isRightToLeft, type Block, type Span } from "./document";

const MARKS: Partial<Record<Span["kind"], string>> = { strong: "b", emphasis: "i", strike: "s", highlight: "mark" };

/** Writes spans as text, with everything but plain text in angle brackets. */
function write(spans: readonly Span[]): string {
  return spans
    .map((span) => {
      if (span.kind === "text") return span.text;
      if (span.kind === "link") return `<${span.url}|${write(span.spans)}>`;
      if ("spans" in span) return `<${MARKS[span.kind] ?? span.kind}|${write(span.spans)}>`;
      return `<${span.kind}|${"text" in span ? span.text : span.url}>`;
    })
    .join("");
}

function outline(blocks: readonly Block[]): string[] {
  return blocks.flatMap((block) => {
    switch (block.kind) {
      case "paragraph":
      case "heading":
        return [write(block.spans)];
      case "list":
        return block.items.flatMap(({ isDone, blocks: held }, index) => {
          const box = isDone === undefined ? "" : isDone ? "☑ " : "☐ ";
          const marker = block.firstNumber === undefined ? "• " : `${block.firstNumber + index}. `;
          return outline(held).map((line, at) => (at === 0 ? marker + box : "  ") + line);
        });
      case "quote":
        return outline(block.blocks).map((line) => `> ${line}`);
      case "table":
        return [block.header, ...block.rows].map(({ cells }) => cells.map(write).join(" | "));
      case "rule":
        return ["———"];
      case "image":
        return [`image: ${block.url}${block.target ? ` leads to ${block.target}` : ""}`];
      default:
        return [`${block.kind}: ${block.text}`];
    }
  });
}

const read = (markdown: string) => outline(createBlockParser()(markdown, false)).join("\n");

describe("languages without spaces", () => {
  test.each([
    ["它叫**「重点」**。", "它叫<b|「重点」>。"],
    ["约**$500**左右", "约<b|$500>左右"],
    ["*斜体。*文字", "<i|斜体。>文字"],
    ["~~旧。~~新", "<s|旧。>新"],
    ["**注意：**这是", "<b|注意：>这是"],
    ["価格は**10%**です、**`npm`**も", "価格は<b|10%>です、<b|<code|npm>>も"],
    ["**이것은(예)**입니다", "<b|이것은(예)>입니다"],
    ["这是==重点==内容", "这是<mark|重点>内容"],
    ["https://example.com/a，谢谢", "<https://example.com/a|https://example.com/a>，谢谢"],
    ["请访问https://example.com查看", "请访问<https://example.com|https://example.com>查看"],
    ["https://a.b/wiki/北京。", "<https://a.b/wiki/北京|https://a.b/wiki/北京>。"],
  ])("%s", (markdown, text) => expect(read(markdown)).toBe(text));
});

describe("text that only looks like markup", () => {
  test.each([
    "60$, 120$",
    "$HOME/bin:$PATH",
    "from $5 to $10, or US$100-US$200",
    "${a}${b}",
    "$5 for one and 10$ for two",
    "$3–4k, 5$",
    "a==b && c==d",
    "2*3*4 and 2 * 3",
    "20~25 and 30~35",
    "snake_case_name",
    "A List<Supplier> here",
    "$$ • Pizza • Greenwich Village\n$$ • Deli • Lower East Side",
    "$$\nPizza",
    "$, $$–$$$ and $$$$",
    "Katz's ($$) is cheaper than Per Se ($$$$), from $$ to $$$",
    "$ = cheap, $$ = moderate, $$$ = expensive",
    "$$ 4.5 ★, $$ 4.0 ★ and $$ - 3.5 ★",
    "pay $ 5 or $ 6, since $ 5 = £ 4, $ 6 = £ 5",
    "de 5 $ a 10 $, entre 5 $ y 10 $, 5 $ (6 $ con IVA), 5 $ / mes, 6 $",
    "in $ USD / $ CAD, run $ ls and $ cd",
    "Use the <b> tag, a <div> or <center>.",
  ])("%s", (text) => expect(read(text)).toBe(text));
});

describe("formulas", () => {
  test.each([
    ["$x$, the $n$th and 其中$x^2$是", "<formula|x>, the <formula|n>th and 其中<formula|x^2>是"],
    ["CO$_2$ at 25$^\\circ$C", "CO<formula|_2> at 25<formula|^\\circ>C"],
    ["($5) CO$_2$ and _$x$_", "($5) CO<formula|_2> and <i|<formula|x>>"],
    ["$50\\%$ of \\(a+b\\)", "<formula|50\\%> of <formula|a+b>"],
    ["$ \\frac{a}{b} $ and $ x = 5 $", "<formula|\\frac{a}{b}> and <formula|x = 5>"],
    ["Let $ n $ be", "Let <formula|n> be"],
    ["$ a + b > c $, $ f(x) $ and $ (0, 1] $", "<formula|a + b > c>, <formula|f(x)> and <formula|(0, 1]>"],
    ["$$ E = mc^2 $$", "formula: E = mc^2"],
    ["$$ a^2\n+ b^2 $$", "formula: a^2\n+ b^2"],
    ["see \\[ x^2 \\] within a line", "see \nformula: x^2\nwithin a line"],
    ["see $$x$$. Then $a$ and $b$.", "see \nformula: x.\nThen <formula|a> and <formula|b>."],
    ["\\[\nx\n\\].\n\nThe next\n\nand more", "formula: x.\nThe next\nand more"],
    ["$$\na\n\nb\n$$\nthen", "formula: a\n\nb\nthen"],
    ["$$\n\\left(\nx\n\\right)\n$$", "formula: \\left(\nx\n\\right)"],
    ["\\begin{cases}\nx & y \\\\\n-x\n\\end{cases}", "formula: \\begin{cases}\nx & y \\\\\n-x\n\\end{cases}"],
    ["$$\nnever closed\n\n- a", "$$\nnever closed\n• a"],
    ["\\[optional\\]", "[optional]"],
    [
      "so\n\\begin{align}\na &= b \\tag{1}\n\\end{align}.",
      "so\nformula: \\begin{align}\na &= b \\tag{1}\n\\end{align}.",
    ],
  ])("%s", (markdown, text) => expect(read(markdown)).toBe(text));
});

test.each([
  ["- $x$ هو الحل", true],
  ["> **$n$** و $m$", true],
  ["> $$n$$\n>\n> מספר", true],
  ["| $x$ | القيمة |\n|---|---|", true],
  ["- $x$ is called س", false],
])("the direction of %j is that of its words, not of its formulas", (markdown, isMirrored) =>
  expect(isRightToLeft(createBlockParser()(markdown, false))).toBe(isMirrored),
);

test.each([
  ["a\nb", "a b"],
  ["a  \nb", "a\nb"],
  ["第一行\n第二行", "第一行第二行"],
  ["# a\nb\n- c\nd", "a\nb\n• c d"],
])("in the file %j, the lines of a paragraph are joined", (markdown, text) =>
  expect(outline(createBlockParser({ joinsLines: true })(markdown, false)).join("\n")).toBe(text),
);

test.each([
  ["1. **Leave the", "1. <b|Leave the>"],
  ["|a|\n|-|\n|*b", "a\n<i|b>"],
  ["It is\n42", "It is\n42"],
  ["From AT&T: $$", "From AT&T: $$"],
  ["In [0, 1) the **sum", "In [0, 1) the <b|sum>"],
  ["Take the [Ridge 30](https://tra", "Take the Ridge 30"],
])("the text %j, which was cut, closes its styles and loses nothing else", (markdown, text) =>
  expect(outline(createBlockParser()(markdown, false, true)).join("\n")).toBe(text),
);

describe("citations", () => {
  test.each([
    ["Paris is the capital [citation: 1].", "Paris is the capital.<cite:1|\u00a0[1]\u2005>"],
    [
      "A [citation: 1, 2]. B [citation: 3:5] c [citation: x, 2]",
      "A.<cite:1|\u00a0[1]\u2005><cite:2|\u00a0[2]\u2005> B<cite:3|\u00a0[3]\u2005> c<cite:2|\u00a0[2]\u2005>",
    ],
    ["A [citation: 1][b](https://c.d)", "A<cite:1|\u00a0[1]\u2005><https://c.d|b>"],
    ["|a [citation: 1]|\n|-|\n|**b** [citation:2]|", "a<cite:1|\u00a0[1]\u2005>\n<b|b><cite:2|\u00a0[2]\u2005>"],
    ['X <sup data-citation="2">[1]</sup>, y', "X,<cite:2|\u00a0[1]\u2005> y"],
    ["10<sup>6</sup>, <sup> x", "10<superscript|6>,  x"],
    ["A lost ` tick [citation: 1]", "A lost ` tick<cite:1|\u00a0[1]\u2005>"],
    ["`[citation: 1]`", "<code|[citation: 1]>"],
    ["Tail [citation: 1", "Tail"],
  ])("%s", (markdown, text) => expect(read(markdown)).toBe(text));

  test("an unfinished citation is hidden", () => {
    const text = 'A [citation: 1] and <sup data-citation="2">[2]</sup> end';
    for (let length = 1; length <= text.length; length++) {
      const shown = outline(createBlockParser()(text.slice(0, length), true)).join("\n");
      expect(shown.replace(/<cite:\d\|\u00a0\[\d\]\u2005>/g, "")).toMatch(/^A?( (a(n(d( (e(n(d)?)?)?)?)?)?)?)?$/);
    }
  });
});

describe("lists", () => {
  test.each([
    ["- [x] done\n\n- [ ] open\n\n  more", "• ☑ done\n• ☐ open\n  more"],
    ["1. a\n1. b\n1. c", "1. a\n2. b\n3. c"],
    ["9. a\n   - b\n10. c\n   - d", "9. a\n  • b\n10. c\n  • d"],
    ["- ```js\n  a\n\n  b\n  ```\n\n```\nc\n\nd\n```", "• code: a\n\nb\ncode: c\n\nd"],
  ])("%s", (markdown, text) => expect(read(markdown)).toBe(text));

  test("very deep nesting is flattened", () => {
    const lines = Array.from({ length: 300 }, (_, level) => `${"  ".repeat(level)}- ${level}`);
    const depthOf = (blocks: readonly Block[]): number =>
      Math.max(0, ...blocks.map((block) => (block.kind === "list" ? 1 + depthOf(block.items.at(-1)!.blocks) : 0)));
    const blocks = createBlockParser()(lines.join("\n"), false);
    expect(depthOf(blocks)).toBe(10);
    expect(outline(blocks)).toHaveLength(300);
    expect(depthOf(createBlockParser()(`${"- ".repeat(300)}a`, false))).toBe(10);
  });
});

test.each([
  ["<kbd>Ctrl</kbd>+C", "<code|Ctrl>+C"],
  ["H<sub>2</sub>O<br>and <b>more</b>", "H<subscript|2>O\nand <b|more>"],
  [
    "`<video>`, `![a](https://a.b)`, a \\`tick\\` and ` one",
    "<code|<video>>, <code|![a](https://a.b)>, a `tick` and ` one",
  ],
  ["[![a](https://a.b/c.png)](https://d.e)", "image: https://a.b/c.png leads to https://d.e"],
  ["see [![a](https://a.b/c.png)](https://d.e)", "see <https://d.e|<image|https://a.b/c.png>>"],
  [
    '| a | b |\n|---|---|\n| ![b](https://a.b/c.png) | <img src="https://a.b/d.png"> |',
    "a | b\n<image|https://a.b/c.png> | <image|https://a.b/d.png>",
  ],
  ["|a|b|\n|-|-|\n|`c || d`|$|x|$|\n|`e \\| f`|g|h|", "a | b\n<code|c || d> | <formula||x|>\n<code|e | f> | g"],
  ["|a|b|\n|-|-|\n| $5 | $6 | $7 |", "a | b\n$5 | $6"],
  ["|a|b|\n|-|-|\n|x<br>y|<ul><li>c</li><li>d</li></ul>|", "a | b\nx\ny | • c\n• d"],
  ["<ol>\n  <li>a</li>\n  <li>b</li>\n</ol>\n\nthen", "1. a\n2. b\nthen"],
  [
    "<table>\n  <tr><th>a</th><th>b</th></tr>\n    <tr>\n    <td>1</td><td><b>2</b></td></tr>\n</table>",
    "a | b\n1 | <b|2>",
  ],
  ["<table><tr><th colspan=2>a</th></tr><tr><td>1</td><td>2</td></tr></table>", "a | \n1 | 2"],
  ["a\n\n<table><tr></tr></table>\n\nb", "a\nb"],
  ["<h3>a</h3>\n<section>b</section>", "<b|a>\nb"],
  ["# a\r\n```js\r\nb\r\n```\r\n- c\r\n", "a\ncode: b\n• c"],
  ["see [b](#b), [c](/c.md), [*d*](javascript:d) and [e](cite:e)", "see b, c, <i|d> and e"],
  ["[^1]: a\n    b\n\n    c", "<superscript|1> a\nb\nc"],
  ["pay \u202e001\u202c to &#8238;me, \u200fשלום\u200f", "pay 001\u202c to me, \u200fשלום\u200f"],
  ["a_b@c.de and _me@c.de_", "<mailto:a_b@c.de|a_b@c.de> and <i|<mailto:me@c.de|me@c.de>>"],
  ["<details>\n<summary>More</summary>\n\nHidden\n\n</details>", "More\nHidden"],
  ["see [x][1] and [[2]](cite:2)\n\n[1]: https://a.b", "see <https://a.b|x> and <cite:2|[2]>"],
  [`${"[".repeat(50)}[x](https://a.b)`, `${"[".repeat(50)}<https://a.b|x>`],
  [
    "[Alice]: Hello!\n\n[Bob]: No.\n\n[Alice]: OK:)\n\n[docs]: ./docs/index.md\n\nsee [docs]",
    "[Alice]: Hello!\n[Bob]: No.\n[Alice]: OK:)\nsee docs",
  ],
  ["[https://a.b/c](https://a.b/d)", "<https://a.b/d|https://a.b/c>"],
  ["https://a.b/?c=d&amp;e=f", "<https://a.b/?c=d&e=f|https://a.b/?c=d&e=f>"],
  ["[https://a.b/?c[]=d]", "[<https://a.b/?c[]=d|https://a.b/?c[]=d>]"],
  ["(https://a.b/c_(d)), me@a.b.", "(<https://a.b/c_(d)|https://a.b/c_(d)>), <mailto:me@a.b|me@a.b>."],
])("%s", (markdown, text) => expect(read(markdown)).toBe(text));
