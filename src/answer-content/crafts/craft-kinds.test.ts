/*
 * Checks the markdown that `codeMarkdown` makes of a craft: the language, the length of the fence
 * and whether it is closed.
 */
import type { Craft } from "@/chat/parts/message-part";

import { codeMarkdown } from "./craft-kinds";

/**
 * A finished craft without a language; each case overrides only the fields it is about.
 */
const craft: Craft = { content: "x", identifier: "a", status: "done", title: "A", type: "application/craft.code" };

// The longest run of backticks in the third case is four, so its fence has five.
test.each<{ name: string; fields: Partial<Craft>; markdown: string }>([
  { name: "code in its language", fields: { language: "python" }, markdown: "```python\nx\n```" },
  { name: "a page as what it is", fields: { type: "text/html" }, markdown: "```html\nx\n```" },
  {
    name: "text with a fence of its own",
    fields: { content: "Run\n````sh\nnpm i\n````\nand ```go```" },
    markdown: "`````\nRun\n````sh\nnpm i\n````\nand ```go```\n`````",
  },
  { name: "a language that would end the fence", fields: { language: "a`b\n# c" }, markdown: "```ab#c\nx\n```" },
  { name: "code that goes on", fields: { status: "pending" }, markdown: "```\nx" },
])("shows $name", ({ fields, markdown }) => {
  expect(codeMarkdown({ ...craft, ...fields })).toBe(markdown);
});
