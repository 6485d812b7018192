/*
 * Holds the block parser to one main rule: the blocks depend on the text, not on the pieces in
 * which it arrived. A parser keeps state between calls, so the tests feed it ever longer
 * beginnings of a text and compare it with a new parser that gets the same text at once. Further
 * tests check that unchanged blocks keep their identity, that the time stays bounded for long or
 * repetitive texts, and that tables and formulas are limited in number.
 */
import { createRandom, cpuTime } from "@/utils/test-support";

import { createBlockParser } from "./block-parser";
import { isRightToLeft, plainText, type Block } from "./document";
import { generateText } from "./test-support/generated-text";

/**
 * Makes a new parser for each text, so nothing carries over from an earlier call.
 */
const read = (markdown: string) => createBlockParser()(markdown, false);

/**
 * Flattens a block to the text a reader would see, with one line per nested block, list item or
 * table row. Quotes and lists call it again for the blocks they hold.
 */
function textOf(block: Block): string {
  switch (block.kind) {
    case "paragraph":
    case "heading":
      return plainText(block.spans);
    case "code":
    case "formula":
      return block.text;
    case "image":
      return block.label;
    case "quote":
      return block.blocks.map(textOf).join("\n");
    case "list":
      return block.items.map((item) => item.blocks.map(textOf).join("\n")).join("\n");
    case "table":
      return [block.header, ...block.rows].map((row) => row.cells.map(plainText).join(" ")).join("\n");
    case "rule":
      return "";
  }
}

/**
 * Mixes nested and neighbouring constructs, such as a table within a list item and a table right
 * below a line of text. Cut at any character, it leaves some construct half written, which the
 * streaming tests rely on.
 */
const ANSWER = `# Rome

The **eternal** city, see [this](https://a.b/c_(d)?d=1&amp;e=2) and \`code * here\`.

1. First, *slanted*
2. **[Second](https://a.b)**

   with more
10. Tenth

- [x] done
- [ ] open
  - nested ==mark==

    | One | Two |
    |-----|-----|
    | 1   | 2   |

By city:
| City | People |
|:-----|-------:|
| Rome | 2.8 M  |
| **Oslo** | $x^2$ |

\`\`\`ts
const a = 1; // **no**

function b() {}
\`\`\`

> A quote
> > within

---

$$
f(a) = (a + b)^2
$$

From $5 to $x^2$. The end&hellip;
`;

test("a text gives the same blocks, however it arrives", () => {
  // Steps of 1 stop inside each delimiter, while larger steps let several constructs arrive in a
  // single update.
  for (const step of [1, 7, 45]) {
    const parse = createBlockParser();
    // Runs one step past the end, so the last slice is the whole text even if its length is no
    // multiple of the step.
    for (let length = step; length < ANSWER.length + step; length += step) {
      const part = ANSWER.slice(0, length);
      // `part` is on both sides only so that a failure shows the text at which the results part
      // ways.
      expect({ part, blocks: parse(part, true) }).toEqual({ part, blocks: createBlockParser()(part, true) });
    }
    // The same parser must also finish properly: what it assumed while streaming may not survive
    // in the final blocks.
    expect(parse(ANSWER, false)).toEqual(read(ANSWER));
  }
});

test("a streaming text never shows raw markup", () => {
  const whole = read(ANSWER).map(textOf).join("\n");
  const parse = createBlockParser();
  for (let length = 1; length <= ANSWER.length; length++) {
    const shown = parse(ANSWER.slice(0, length), true).map(textOf).join("\n").trimEnd();
    const lines = shown.split("\n");
    // A line may be incomplete but must occur in the finished text. Half of a bold word passes;
    // its asterisks would not, as the finished text doesn't have them there.
    expect({ length, isPart: lines.every((line) => whole.includes(line.trim())) }).toEqual({ length, isPart: true });
  }
});

test("settled blocks stay the same objects, and so do the unchanged items of a growing list", () => {
  const parse = createBlockParser();
  // The second text only extends the last item, from "th" to "three".
  const [title, , list] = parse("# A\n\nB\n\n- one\n- two\n- th", true);
  const next = parse("# A\n\nB\n\n- one\n- two\n- three", true);
  expect(next[0]).toBe(title);
  // Compares with `===`, not by content, because an equal copy would still count as a changed
  // item. The checks of `kind` also narrow the types.
  expect(list?.kind === "list" && next[2]?.kind === "list" && next[2].items[0] === list.items[0]).toBe(true);
});

test("random texts give the same blocks in pieces as at once", () => {
  // A fixed seed repeats the same texts in each run, so a failure can be reproduced.
  const random = createRandom(7);
  for (let round = 0; round < 1500; round++) {
    const text = generateText(random);
    const parse = createBlockParser();
    // The added 1 keeps the loop moving even if `random` returns 0.
    for (let length = random(12); length < text.length; length += 1 + random(12)) parse(text.slice(0, length), true);
    // Alternates the third argument, so that both ways of ending a text are compared.
    const isCut = round % 2 === 0;
    expect({ text, blocks: parse(text, false, isCut) }).toEqual({
      text,
      blocks: createBlockParser()(text, false, isCut),
    });
  }
});

test.each([
  { name: "text", start: "", end: "\n\n" },
  { name: "heading", start: "# ", end: " " },
  { name: "HTML paragraph", start: "<p>", end: " " },
])("a long $name costs the same for each update at its end as at its beginning", ({ start: opening, end: gap }) => {
  const text = opening + `Some **words** with \`code\` and [a link](https://a.b).${gap}`.repeat(2000);
  /** Returns a function that reads the next 2,000 characters and returns the time that this takes. */
  const readFrom = (start: number) => {
    // The first part is parsed outside the measured function, so only the updates after it are
    // timed.
    const parse = createBlockParser();
    let length = start;
    parse(text.slice(0, length), true);
    // `length` outlives each call, so every round goes on where the one before it stopped.
    return () =>
      cpuTime(() => {
        // `end` is fixed when the loop starts. A round makes 40 updates of 50 characters each.
        for (const end = length + 2000; length < end; length += 50) parse(text.slice(0, length), true);
      });
  };
  const [readBeginning, readEnd] = [readFrom(10_000), readFrom(90_000)];
  // Takes turns and compares the fastest rounds, which other programs have disturbed least.
  const times = Array.from({ length: 10 }, () => ({ beginning: readBeginning(), end: readEnd() }));
  const best = (place: "beginning" | "end") => Math.min(...times.map((time) => time[place]));
  // If each update read everything again, a round near 90,000 characters would take about eight
  // times as long as one near 10,000. The factor of 4 lies well below that and leaves room for
  // noise.
  expect(best("end")).toBeLessThan(best("beginning") * 4);
});

/** A text of 100,000 characters, most of them a piece over and over. */
const repeat = (piece: string, before = "a", after = "b") => before + piece.repeat(100_000 / piece.length) + after;

// Each text tempts a parser to search the rest of the text again from every piece. With 100,000
// characters, such quadratic work means up to 10,000,000,000 steps.
test.each([
  { name: "web addresses", text: repeat("https://example.com/a?b=c ") },
  { name: "spaces", text: repeat(" ") },
  { name: "unmatched delimiters", text: repeat("*a ") },
  { name: "unfinished links", text: repeat("[a](") },
  { name: "lines that might begin a table", text: repeat("|a|b|\n") },
  { name: "one heading with unfinished formulas", text: repeat("$a(", "# ") },
  { name: "one cell with unfinished formulas", text: repeat("}$a", "|a|b|\n|-|-|\n|") },
  { name: "one tag", text: repeat('a="$', "<a ", ">") },
  { name: "the spaces after a link's target", text: repeat(" ", "[a]: x", '"') },
  { name: "the spaces before a formula's number", text: repeat(" ", "$$\n\\tag", "x\n$$") },
  { name: "the empty lines of a formula", text: repeat("\n", "$$\n", "x\n$$") },
  { name: "one word below dollar signs", text: repeat("A", "$$\n", "\n") },
  { name: "the rows of an HTML table", text: repeat("<tr><td>\n", "<table>\n") },
  { name: "the items of an HTML list", text: repeat("<li>a</li>", "<ul>", "</ul>") },
])("a text of nothing but $name is read quickly", ({ text }) => {
  // Includes `isRightToLeft`, so its pass over the blocks counts towards the time too.
  const read = (isStreaming: boolean) => isRightToLeft(createBlockParser()(text, isStreaming));
  // The limit covers the streaming and the finished reading together.
  expect(cpuTime(() => [true, false].forEach(read))).toBeLessThan(3000);
});

// Plain objects inherit members with these names, so a lookup that doesn't check for own
// properties would find a function. The expected side escapes the same characters, which makes
// them ordinary text.
test("names such as 'toString' are neither character references nor tags", () => {
  expect(read("&toString; <constructor>b</constructor>")).toEqual(
    read("&amp;toString; &lt;constructor>b&lt;/constructor>"),
  );
});

test("a table has no more columns than a phone can hold", () => {
  const row = (cell: string) => `${`|${cell}`.repeat(2000)}|\n`;
  // Three rows have 2,000 cells and the last has one. The long rows are cut to 100, and the short
  // one isn't filled up.
  const [table] = read(row("a") + row("-") + row("b") + "|c|\n");
  expect(table?.kind === "table" && [table.header, ...table.rows].map(({ cells }) => cells.length)).toEqual([
    100, 100, 1,
  ]);
});

test("a paragraph has no more formulas than a phone can draw", () => {
  const [paragraph] = read("$x$ ".repeat(1000));
  // Gives false if the block is no paragraph, which then fails the check of the length.
  const formulas = paragraph?.kind === "paragraph" && paragraph.spans.filter(({ kind }) => kind === "formula");
  expect(formulas).toHaveLength(200);
});
