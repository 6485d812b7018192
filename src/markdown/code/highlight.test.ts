/*
 * Checks the highlighter through its output: which pieces get a colour, that the pieces still add
 * up to the code, and where colouring stops. Most tests call highlight directly with all lines at
 * once. The one for the limits goes through the incremental highlighter, because the limits are
 * applied there.
 */
import { cpuTime } from "@/utils/test-support";

import { highlight } from "./highlight";
import { createIncrementalHighlighter } from "./incremental-highlighter";

/** Each coloured piece as "colour:text", without the spaces around it. */
const colored = (code: string, language: string) =>
  highlight(code.split("\n"), language)
    .pieces.filter((piece) => piece.color)
    .map((piece) => `${piece.color}:${piece.text.trim()}`);

// Pieces without a colour are left out of the expected lists, so a missing word such as "id" in
// the SQL case means that it stays plain.
test.each([
  [
    "ts",
    "const a: User = await load('x', 1); // why",
    ["keyword:const", "type:User", "keyword:await", "function:load", "string:'x'", "literal:1", "comment:// why"],
  ],
  ["tsx", "return <View style={s}>`a ${b}", ["keyword:return", "tag:<View", "string:`a ${b}"]],
  ["ts", "/* one\ntwo */ Map<string, number>", ["comment:/* one\ntwo */", "type:Map"]],
  [
    "python",
    'def f(self):\n  """Doc\n  more"""\n  return None # x',
    [
      "keyword:def",
      "function:f",
      "literal:self",
      'string:"""Doc\n  more"""',
      "keyword:return",
      "literal:None",
      "comment:# x",
    ],
  ],
  ["json", '{"a": "b", "c": [1, true]}', ['literal:"a"', 'string:"b"', 'literal:"c"', "literal:1", "literal:true"]],
  ["yaml", "key: value # c", ["literal:key", "comment:# c"]],
  ["sql", "SELECT id FROM t -- all", ["keyword:SELECT", "keyword:FROM", "comment:-- all"]],
  [
    "html",
    '<a href="x">y</a><!-- z\n-->',
    ["tag:<a", "literal:href", 'string:"x"', "tag:>", "tag:</a>", "comment:<!-- z\n-->"],
  ],
  ["diff", "+new\n-old", ["string:+new", "tag:-old"]],
  ["unheard-of", "const a = 1", []],
])("colours %s: %s", (language, code, expected) => expect(colored(code, language)).toEqual(expected));

test("loses no character, whatever the code", () => {
  // Mixes openings that no line closes, escapes and a letter beyond ASCII, so that each reader
  // meets syntax that isn't its own.
  const code = "a \\ 'open\n`t\n\\` ${x}`\n\"\"\" /* <b c='d'\n#%& ümläut 12.5e3px\n\n";
  for (const language of ["ts", "python", "json", "bash", "css", "html", "php", "rust", ""]) {
    expect(
      highlight(code.split("\n"), language)
        .pieces.map((piece) => piece.text)
        .join(""),
    ).toBe(code);
  }
});

test("very long lines stay plain, and the next ones are coloured again", () => {
  const minified = "return 1;".repeat(300);
  expect(colored(`/*\n${minified}*/\nreturn`, "ts")).toEqual(["comment:/*", "keyword:return"]);
});

// 20 groups of 25 lines make the first count. In the second, a group has 25 × 399 characters and
// 24 line breaks, 9,999 in total: four groups fit into 40,000, a fifth doesn't.
test.each([
  { name: "500 lines", line: "return x;", count: 500 },
  { name: "40,000 characters", line: "return x;".padEnd(399, "x"), count: 100 },
])("a block is coloured up to $name, and loses nothing after them", ({ line, count }) => {
  const code = Array<string>(700).fill(line).join("\n");
  const groups = createIncrementalHighlighter()(code, "ts").map(({ pieces }) => pieces);
  expect(groups.flat().filter(({ color }) => color === "keyword")).toHaveLength(count);
  expect(groups.map((pieces) => pieces.map(({ text }) => text).join("")).join("\n")).toBe(code);
});

test("long lines of opening characters take linear time", () => {
  // 9 × 220 = 1,980 characters, just short enough that the lines are really coloured and not
  // passed over as too long.
  const lines = Array<string>(50).fill("<a \"'`/* ".repeat(220));
  const languages = ["ts", "html", "bash", "css"];
  expect(cpuTime(() => languages.forEach((language) => highlight(lines, language)))).toBeLessThan(1000);
});
