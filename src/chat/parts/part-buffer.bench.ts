import { ZephalPartBuffer } from "./part-buffer";

const SHORT = 2000;
const LONG = 200_000;
const DELTA = 5;
/** Deltas timed at the end of each answer. */
const TIMED = 200;
const ROUNDS = 30;

const PARAGRAPH =
  "The **tide** follows the moon! Where it is highest, `height > 4` holds; see the [tables](https://zephal.test).\n\n" +
  "```js\nconst isHigh = (height) => height > 4 && !!height;\n```\n\n";
const PAGE = `${PARAGRAPH.repeat(10)}![The tide](https://zephal.test/tide.png)\n\n`;
const CODE = '  <li class="tide">High at {time}</li>\n';

/** An answer of some length: text with images and code blocks, or one long craft. */
const answers = {
  text: (length: number) => PAGE.repeat(Math.ceil(length / PAGE.length)).slice(0, length),
  craft: (length: number) =>
    '<craftcontent type="text/html">' + CODE.repeat(Math.ceil(length / CODE.length)).slice(0, length),
};

/** What one more piece of an answer costs in microseconds, after 2,000 characters and after 200,000. */
export function measurePartBuffer() {
  const measure = (answerOf: (length: number) => string) => {
    const short = deltaCost(answerOf(SHORT));
    const long = deltaCost(answerOf(LONG));
    return { short, long, ratio: long / short };
  };
  return { text: measure(answers.text), craft: measure(answers.craft) };
}

function deltaCost(answer: string): number {
  const buffer = new ZephalPartBuffer();
  const add = (text: string) => buffer.apply({ type: "text", index: 0, text });
  for (let at = 0; at < answer.length; at += DELTA) add(answer.slice(at, at + DELTA));
  // The fastest round is the least disturbed by other programs.
  let best = Infinity;
  for (let round = 0; round < ROUNDS; round += 1) {
    const start = performance.now();
    for (let delta = 0; delta < TIMED; delta += 1) add(answer.slice(delta * DELTA, (delta + 1) * DELTA));
    best = Math.min(best, performance.now() - start);
  }
  return (best / TIMED) * 1000;
}
