const PIECES = [
  ..."word|two words| |\n|\n|\n\n|\n\n|\n- |\n- |\n1. |\n2. |\n  |\n   - |\n    |> |\n> |**|*|_|`|```|\n```js\n|\n```\n|\n~~~\n".split(
    "|",
  ),
  ..."~~ == $ $$ \n$$\n \\[ \\] \\( \\) [ ] ]( ](https://a.b) ) ![ <b> </b> <br> <div> <!-- --> @ x^2 5 . 。 它叫 「 」 &amp; \\ [^1]".split(
    " ",
  ),
  ...[
    "\n# ",
    "\n---\n",
    "\n===\n",
    "\n| a | b |\n|---|---|\n",
    "\n| 1 | 2 |",
    "|",
    "- [ ] ",
    "\t",
    "\n[1]: https://c.d\n",
    "[1]",
  ],
];

export const generateText = (random: (limit: number) => number): string =>
  Array.from({ length: 5 + random(60) }, () => PIECES[random(PIECES.length)]).join("");
