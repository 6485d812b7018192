/*
 * Checks how answers are cut into rows, how the rows are keyed and how high they are guessed to
 * be. The long text used throughout falls into three chunks, which makes the expected rows easy to
 * follow. Some checks compare identity and not just content, since parts that stay the same object
 * are part of what is promised.
 */
import type { MessagePart } from "@/chat/parts/message-part";
import type { ThreadMessage } from "@/chat/tree/message-tree";
import { splitMarkdown } from "@/markdown/split-markdown";

import { estimateRowSize } from "./estimate-row-size";
import { rowRange, segmentParts } from "./segment-parts";
import { toThreadRows } from "./thread-rows";

jest.mock("react-native", () => ({ PixelRatio: { getFontScale: () => 1 } }));

const text = (content: string): MessagePart => ({ type: "text", text: content });
const message = (fields: Partial<ThreadMessage>): ThreadMessage => ({
  id: "a",
  parentId: "root",
  role: "assistant",
  status: "SUCCESS",
  timestamp: 0,
  parts: [],
  ...fields,
});

const paragraph = "x".repeat(700);
/**
 * Two paragraphs with their blank line have 1402 characters, more than the 1200 used for cutting
 * below, so six paragraphs give three chunks.
 */
const threeChunks = Array(6).fill(paragraph).join("\n\n");

test("the second and later chunks of a long text begin rows, and other parts stay beside their text", () => {
  const parts: MessagePart[] = [
    { type: "progress", steps: [] },
    text(threeChunks),
    { type: "image", url: "https://a.b/c.png" },
  ];
  const segmentation = segmentParts(parts);
  expect(segmentation.parts.map((part) => part.type)).toEqual(["progress", "text", "text", "text", "image"]);
  // The first chunk, at 1, stays in the row of the progress part; the chunks at 2 and 3 begin
  // rows, and the image at 4 joins the last.
  expect(segmentation.starts).toEqual([0, 2, 3]);
  expect([0, 1, 2].map((row) => rowRange(segmentation, row, 3))).toEqual([
    { from: 0, to: 2 },
    { from: 2, to: 3 },
    { from: 3, to: 5 },
  ]);
  // With a row count of 1, the row takes all parts, whatever the starts say.
  expect(rowRange(segmentation, 0, 1)).toEqual({ from: 0, to: 5 });
  // The same array must give the same object, not an equal one.
  expect(segmentParts(parts)).toBe(segmentation);
});

test("a growing text keeps its chunks, and ends as if it had been cut at once", () => {
  let known = segmentParts([text("")]).parts;
  for (let length = 100; length <= threeChunks.length; length += 100) {
    const { parts } = segmentParts([text(threeChunks.slice(0, length))]);
    // Only the last chunk may still change while text arrives; those before it must remain the
    // same objects although each step passes a new array.
    known.slice(0, -1).forEach((part, index) => expect(parts[index]).toBe(part));
    known = parts;
  }
  // The loop ends at 4200 of 4210 characters, so the full text is cut here.
  const whole = segmentParts([text(threeChunks)]).parts;
  expect(whole).toEqual(splitMarkdown(threeChunks, 1200).map(text));
});

test("a text whose links name their targets elsewhere stays whole", () => {
  // The definition at the end serves links anywhere in the text, so the text must not be split
  // from it.
  expect(segmentParts([text(`${threeChunks}\n\n[1]: https://a.b`)]).starts).toEqual([0]);
});

test("rows are keyed by their message, and an answer under way has as many as its parts so far", () => {
  const keys = (messages: ThreadMessage[], answeringRows?: number) =>
    toThreadRows(messages, answeringRows).map((row) => row.key);
  const prompt = message({ id: "p", role: "user", parts: [text(threeChunks)] });
  // The first row has the bare id of its message, so its key stays the same when more rows follow.
  // The prompt is just as long but remains one row.
  expect(keys([prompt, message({ parts: [text(threeChunks)] })])).toEqual(["p", "a", "a:1", "a:2"]);
  // The streaming message has no parts of its own, so its two rows come from the count passed in.
  expect(keys([prompt, message({ status: "STREAMING" })], 2)).toEqual(["p", "a", "a:1"]);
});

// The columns are the name, the message fields, the font scale and the height. The 88 is what an
// answer in one row adds, 28 + 60; the table adds four lines of 39, and the code five lines of 23,
// its blank one included.
test.each([
  ["an empty prompt", { role: "user", parts: [text("")] }, 1, 54],
  ["a prompt that wraps", { role: "user", parts: [text("x".repeat(70))] }, 1, 98],
  ["the same in larger letters", { role: "user", parts: [text("x".repeat(70))] }, 1.5, 164],
  ["an answer of one line", { parts: [text("x".repeat(10))] }, 1, 111],
  ["code, whose fences take no room", { parts: [text("```\n1\n\n3\n4\n5\n```")] }, 1, 88 + 5 * 23],
  ["a table", { parts: [text("| a |\n| - |\n| b |\n| c |")] }, 1, 88 + 156],
] as [string, Partial<ThreadMessage>, number, number][])("estimates %s", (_name, fields, fontScale, height) => {
  const row = { message: message(fields), index: 0, rowCount: 1 };
  expect(estimateRowSize(row, row.message.parts, fontScale)).toBe(height);
});
