/*
 * Feeds answers with inline markup to the splitter and compares the resulting parts, in order and
 * with the exact text between them. Whole answers are read as final text, cut-off ones as text
 * that can still grow, where unfinished markup at the end stays hidden. A randomized test then
 * ties the two together: an InlineTagReader gets an answer in small pieces and must give after
 * each piece what one reading of the text so far gives. The last test repeats costly input to
 * catch reading times that grow with the square of the length.
 */
import { createRandom, cpuTime } from "@/utils/test-support";

import { splitInlineTags } from "../test-support";
import { InlineTagReader } from "./inline-tags";
import type { CraftPart, MessagePart } from "./message-part";
import { contentV2ToParts } from "./saved-parts";

// With t returning its key, a craft whose tag has no title, or an empty one, can be expected with
// the key itself as its title.
jest.mock("@/i18n", () => ({ t: (key: string) => key }));

/**
 * Expected as the timestamp of a proposed video whose tag gives none.
 */
const NOW = 1_700_000_000_000;
// The clock stands still at this time, so a time read during splitting can be compared exactly.
beforeEach(() => void jest.useFakeTimers({ now: NOW }));

const text = (written: string): MessagePart => ({ type: "text", text: written });
const image = (url: string, alt?: string): MessagePart => ({ type: "image", url, alt });
const video = (url: string): MessagePart => ({ type: "video", url });
/**
 * The defaults are what a craft tag without attributes yields, and a case overrides only what its
 * tag sets. toEqual ignores undefined fields, so the language also matches a craft that lacks the
 * field.
 */
const craft = (content: string, fields: Partial<CraftPart["craft"]> = {}): MessagePart => ({
  type: "craft",
  craft: {
    content,
    identifier: "zephal-craft",
    language: undefined,
    status: "done",
    title: "composer.craftTitleFallback",
    type: "application/craft.code",
    ...fields,
  },
});

// Some texts change because of the part beside them. In the list case, the image stands behind 4
// blanks, so up to 4 are taken from each following line until "2.  Four", which begins without
// one; "    five" below it keeps its own. A marker left alone before an image, "- ", is dropped.
// After a fenced craft, the first "\n```" closes that fence and disappears, and the text goes on
// with "\n\n```bash". An empty video tag adds no part but still ends the text, hence two text
// parts in a row.
test.each<{ name: string; answer: string; parts: MessagePart[] }>([
  {
    name: "images, as markdown and as tags, with decoded attributes",
    answer:
      'A ![a &amp; b]( <https://x/1.png> "T" ) B <IMG alt="1 &lt; &#50; &#X3C; 3 &nbsp;" src="http://x/?a&AMP;b"/> C',
    parts: [
      text("A "),
      image("https://x/1.png", "a & b"),
      text(" B "),
      image("http://x/?a&b", "1 < 2 < 3 &nbsp;"),
      text(" C"),
    ],
  },
  {
    name: "no image with another scheme, in single quotes, in a code block or never closed",
    answer:
      "![a](data:x) <img src='https://x/1'>\n```md\n![a](https://x/2)\n<img src=\"https://x/3\">\n```\n![a\n\n[b](https://x/4)",
    parts: [
      text(
        "![a](data:x) <img src='https://x/1'>\n```md\n![a](https://x/2)\n<img src=\"https://x/3\">\n```\n![a\n\n[b](https://x/4)",
      ),
    ],
  },
  {
    name: "videos, and no closing or empty video tags",
    answer: 'See <VIDEO controls src="v.mp4"></Video > and <video> more </video>.',
    parts: [text("See "), video("v.mp4"), text(" and "), text(" more .")],
  },
  {
    name: "video tags of a code example as they are written",
    answer: '```html\n<video src="a.mp4"></video>\n```',
    parts: [text('```html\n<video src="a.mp4"></video>\n```')],
  },
  {
    name: "an example under an item of a list",
    answer: '1. ~~~html\n   <video src="a.mp4"></video>\n   ~~~',
    parts: [text('1. ~~~html\n   <video src="a.mp4"></video>\n   ~~~')],
  },
  {
    name: "a craft in a code fence, and the code block after it",
    answer:
      'Here:\n```html\n<craftcontent type="text/x-html" title="My &quot;page&quot;" identifier="" language="html">\n<p>Hi!</p>\n</craftcontent>\n```\n\n```bash\nls\n```\nDone!',
    parts: [
      text("Here:\n"),
      craft("\n<p>Hi!</p>\n", { type: "text/html", title: 'My "page"', identifier: "", language: "html" }),
      text("\n\n```bash\nls\n```\nDone!"),
    ],
  },
  {
    name: "a craft without a fence, between code blocks that keep theirs",
    answer: '```js\na\n```\n<craftcontent title="">```js\nb\n```\n</craftcontent>\n\n```bash\nls\n```',
    parts: [text("```js\na\n```\n"), craft("b"), text("\n\n```bash\nls\n```")],
  },
  {
    name: "a craft that was never closed",
    answer: 'Hi! <craftcontent type="application/craft.react">let a = 1 </craft',
    parts: [text("Hi! "), craft("let a = 1 ", { type: "application/craft.react", status: "pending" })],
  },
  {
    name: "characters that only look like markup, also at its end",
    answer: "1 < 2! <b>x</b> &#x110000; `a` <videos> `<img`\n\na => b Hello!",
    parts: [text("1 < 2! <b>x</b> &#x110000; `a` <videos> `<img`\n\na => b Hello!")],
  },
  {
    name: "tags that are only mentioned, in inline code, also over two lines",
    answer: 'The `<video src="a">` tag, ``![a](https://x/1)`` and `a\nb ![b](https://x/2)` \\`![c](https://x/3)`',
    parts: [
      text('The `<video src="a">` tag, ``![a](https://x/1)`` and `a\nb ![b](https://x/2)` \\`'),
      image("https://x/3", "c"),
      text("`"),
    ],
  },
  {
    name: "images without the markers of their list items, after a stray backtick",
    answer: "- A ` here\n- ![a](https://x/1) and ` there",
    parts: [text("- A ` here\n"), image("https://x/1", "a"), text(" and ` there")],
  },
  {
    name: "text below an image in a list item, which doesn't become code",
    answer: "1.  One\n    ![a](https://x/1)\n    Two\n\n    - Three\n2.  Four\n    five",
    parts: [text("1.  One\n    "), image("https://x/1", "a"), text("\nTwo\n\n- Three\n2.  Four\n    five")],
  },
  {
    name: "the images of links and tables within their text",
    answer:
      '[![a](https://x/1) b](https://y) [![c](https://x/2)]\n\n| ![d](https://x/3) |\n|---|\n| <img src="https://x/4"> |',
    parts: [
      text("[![a](https://x/1) b](https://y) ["),
      image("https://x/2", "c"),
      text(']\n\n| ![d](https://x/3) |\n|---|\n| <img src="https://x/4"> |'),
    ],
  },
  { name: "no part for white space", answer: " \n ", parts: [] },
])("an answer has $name", ({ answer, parts }) => {
  // As the end is final here, a lone "![a" comes out as text. A craft without its closing tag is
  // listed all the same, with the status pending.
  expect(splitInlineTags(answer, { canGrow: false })).toEqual(parts);
});

// "8s" is read as 8. The list " 10, 5 ,x, 8" loses its blanks and the "x" and is sorted to 5, 8,
// 10, while aspect ratios keep their order. If no duration is left, the default duration becomes
// the only choice. Audio needs exactly "true", so "TRUE" counts as false.
test.each([
  {
    name: "as the tag says",
    tag: 'ircid="r" prompt="A cat" defaultDuration="8s" allowedDurations=" 10, 5 ,x, 8" defaultAspectRatio="1:1" supportedAspectRatios="9:16, 1:1" supportsAudio="true" creditCostWithAudio="20" creditCostWithoutAudio="10" timeout="60000" timestamp="5"',
    consent: {
      ircid: "r",
      prompt: "A cat",
      defaultDuration: 8,
      durations: [5, 8, 10],
      defaultAspectRatio: "1:1",
      aspectRatios: ["9:16", "1:1"],
      supportsAudio: true,
      creditCostWithAudio: 20,
      creditCostWithoutAudio: 10,
      timeout: 60_000,
      timestamp: 5,
    },
  },
  {
    name: "with defaults",
    tag: 'ircid="r" defaultduration="long" alloweddurations="x" supportsaudio="TRUE"',
    consent: {
      ircid: "r",
      prompt: "",
      defaultDuration: 5,
      durations: [5],
      defaultAspectRatio: "16:9",
      aspectRatios: ["16:9"],
      supportsAudio: false,
      creditCostWithAudio: 0,
      creditCostWithoutAudio: 0,
      timeout: 0,
      timestamp: NOW,
    },
  },
])("reads a proposed video $name", ({ tag, consent }) => {
  // The single expected part also shows that the closing tag leaves no text behind.
  expect(splitInlineTags(`<video-tool-consent ${tag}></video-tool-consent>`)).toEqual([
    { type: "video-consent", consent },
  ]);
});

// Text is held back only while its meaning is open. The "!" of "Hello!" could begin an image, but
// a line break after it rules that out. "![a cat]" shows as text until an address begins, and is
// then hidden until the bracket closes. A fence line directly before a craft tag is hidden with
// the tag, since it would belong to the craft.
test.each([
  { arrived: "Hello!", shown: [text("Hello")] },
  { arrived: "Hello!\n", shown: [text("Hello!\n")] },
  { arrived: "Look <", shown: [text("Look ")] },
  { arrived: "Look <vi", shown: [text("Look ")] },
  { arrived: 'Look <img src="https://x/1.png" alt="', shown: [text("Look ")] },
  { arrived: "Look ![a cat", shown: [text("Look ")] },
  { arrived: "Look ![a cat]", shown: [text("Look ![a cat]")] },
  { arrived: "Look ![a cat](https://x/1", shown: [text("Look ")] },
  { arrived: "Look ![a cat](https://x/1.png)", shown: [text("Look "), image("https://x/1.png", "a cat")] },
  { arrived: "Look:\n```html\n<craftcontent ti", shown: [text("Look:\n")] },
  { arrived: "Look:\n```html\n<craftcontent>", shown: [text("Look:\n"), craft("", { status: "pending" })] },
  { arrived: "<craftcontent>\n```js\na()\n```\n</craftc", shown: [craft("a()", { status: "pending" })] },
  { arrived: "<craftcontent>a()</craftcontent>!", shown: [craft("a()")] },
])("while it grows, $arrived shows no unfinished markup", ({ arrived, shown }) => {
  // No canGrow is passed, and results such as "Hello" for "Hello!" hold only for text that can
  // still grow.
  expect(splitInlineTags(arrived)).toEqual(shown);
});

test("a text gives the same parts, however it arrives", () => {
  // Fragments rather than whole tags, so that joining them yields complete, broken and nested
  // markup: "<video ", then the src, then "/>" make a video, and without the last one the tag
  // stays open. The separator can't be a piece itself, so these answers contain no tables.
  const pieces =
    '<craftcontent |title="A">|</craftcontent>|<video |src="v.mp4"|/>|</video>|<img src="https://x/1">|![|a|](|https://x/2|)|[|\\|`|` |```|``` |js|\n|\n\n| |!|<|>|"|word'.split(
      "|",
    );
  const random = createRandom(7);
  for (let round = 0; round < 2000; round += 1) {
    // Up to 13 pieces. An empty answer skips the inner loop and is compared only at the end.
    const answer = Array.from({ length: random(14) }, () => pieces[random(pieces.length)]).join("");
    const reader = new InlineTagReader();
    for (let at = 0, end = 0; at < answer.length; at = end) {
      // Takes 1 to 9 characters, so cuts fall inside tags, fences and brackets too. The added 1
      // keeps the loop moving when random gives 0.
      end = Math.min(at + 1 + random(9), answer.length);
      reader.append(answer.slice(at, end));
      const arrived = answer.slice(0, end);
      // Asking for final parts in the middle of an answer must not disturb the reader. Its parts
      // method reads the rest on a copy of the state with forked lines; if it changed the real
      // state, a later round of this loop would differ.
      const canGrow = random(2) === 0;
      // The text stands on both sides only so that a failure prints the input that caused it.
      expect([arrived, reader.parts(canGrow)]).toEqual([arrived, splitInlineTags(arrived, { canGrow })]);
    }
    // Reading the answer as saved content, with an empty list before it, must lead to the same
    // parts as well.
    expect([answer, contentV2ToParts([], answer)]).toEqual([answer, splitInlineTags(answer, { canGrow: false })]);
  }
});

// Each piece begins something whose end is missing or far away. A search to the end from each of
// 200,000 openings would take about 20 billion steps, so a failed search must not be repeated for
// the next opening.
test.each([
  { name: "opening tags", piece: "<video " },
  { name: "opening tags before a closing bracket", piece: "<img", after: ">" },
  { name: "images without an address", piece: "![" },
  { name: "images with the same bracket", piece: "![a](b" },
  { name: "unfinished titles", piece: '![a](b "c' },
  { name: "crafts without an end", piece: "<craftcontent>" },
  { name: "fences", piece: "```" },
  { name: "white space", piece: " \n" },
  { name: "attribute names", piece: "a", before: "<img ", after: ">" },
])("reads many $name quickly", ({ piece, before = "", after = "" }) => {
  const timeOf = (count: number) =>
    cpuTime(() => splitInlineTags(before + piece.repeat(count) + after, { canGrow: false }));
  // A warm-up whose result is dropped, so that one-time costs weigh less on the measured run.
  timeOf(1000);
  // The limit is generous because only the growth matters: 200 times the warm-up's input means 200
  // times the work if reading is linear, but 40,000 times if it is quadratic.
  expect(timeOf(200_000)).toBeLessThan(3000);
});
