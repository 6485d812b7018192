import type { ContentV2Item } from "@/api/records";
import { BlockReader } from "@/markdown/parser/block-reader";

import * as answers from "../../../backend/turn/answers";
import { deltasOf } from "../../../backend/turn/parts";
import { createRecorder } from "../../../backend/turn/recorder";
import type { MessagePart } from "./message-part";
import { ZephalPartBuffer } from "./part-buffer";
import { contentV2ToParts } from "./saved-parts";

test.each<{ name: string; content?: (ContentV2Item | null)[]; text?: string; parts: MessagePart[] }>([
  { name: "nothing", parts: [] },
  { name: "only its older text", content: [], text: "Hello!", parts: [{ type: "text", text: "Hello!" }] },
  {
    name: "reasoning, with a leading null only where it is a word",
    content: [
      { type: "TEXT", reasoning: { content: "nullThe tide" }, text: "High!" },
      null,
      { type: "TEXT", reasoning: { content: "nullable" } },
    ],
    text: "Older",
    parts: [
      { type: "reasoning", id: "reasoning-0", state: "done", text: "The tide" },
      { type: "text", text: "High!" },
      { type: "reasoning", id: "reasoning-2", state: "done", text: "nullable" },
    ],
  },
  {
    name: "progress with what its steps hold soundly, and images in their sizes",
    content: [
      {
        type: "PROGRESS",
        name: "Searching",
        steps: [
          {
            name: "Look",
            values: [
              { type: "LINK", url: "https://x", title: "X", description: "About X" },
              { type: "LINK", url: "https://y" },
              { type: "FILE", title: "a", ext: "pdf" },
              { type: "QUERY", value: "tide" },
              "tide",
            ],
          },
          null,
        ],
      },
      { type: "TEXT", text: "![Sun](https://x/sun.png)" },
      {
        type: "TOOL_RESULT",
        toolResults: [
          null,
          {
            function: { name: "image_generation_tool" },
            content: '{"formattedImages":[{"url":"https://x/sun.png","width":3,"height":2}]}',
          },
          { function: { name: "weather_tool" }, content: "Rain" },
        ],
      },
      { type: "TOOL_RESULT", toolResults: [{ content: "Of no tool" }] },
      { type: "TOOL_RESULT" },
    ] as unknown as ContentV2Item[],
    parts: [
      {
        type: "progress",
        name: "Searching",
        steps: [
          {
            index: 0,
            name: "Look",
            tags: [],
            values: [
              { type: "LINK", url: "https://x", title: "X", description: "About X" },
              { type: "FILE", title: "a", ext: "pdf" },
              { type: "QUERY", value: "tide" } as never,
            ],
          },
        ],
      },
      { type: "image", url: "https://x/sun.png", alt: "Sun", width: 3, height: 2 },
    ],
  },
])("a saved answer may hold $name", ({ content, text, parts }) => {
  expect(contentV2ToParts(content as ContentV2Item[] | undefined, text)).toEqual(parts);
});

test("a saved answer without tags and images isn't searched for them line by line", () => {
  const addLine = jest.spyOn(BlockReader.prototype, "addLine");
  const text = "## Tides\n\n- `high` < low\n- <b>Ebb</b>!\n";
  expect(contentV2ToParts([{ type: "TEXT", text }])).toEqual([{ type: "text", text }]);
  expect(addLine).not.toHaveBeenCalled();
});

const { everydayAnswer, sourced, pictures, products, services, craft } = answers;

test.each([
  { prompt: "Plan a trip", answer: everydayAnswer },
  { prompt: "Heat pumps, with sources", answer: sourced },
  { prompt: "Draw two pictures of hills", answer: pictures },
  { prompt: "A backpack", answer: products },
  { prompt: "Bicycle repair", answer: services },
  { prompt: "A web page", answer: craft },
  { prompt: "A diagram", answer: craft },
])('"$prompt" reads the same when its answer arrives and when its chat is opened again', ({ prompt, answer }) => {
  const request = { attachments: [], metadata: {} } as never;
  const turn = { request, prompt, origin: "https://x", state: {} as never, signal: new AbortController().signal };
  const [live, recorder] = [new ZephalPartBuffer(), createRecorder()];
  for (const [index, part] of [...answer(turn)].entries()) {
    for (const { delta } of deltasOf(part, index, 340)) {
      live.apply(delta);
      recorder.add(delta);
    }
  }
  const shown = live.complete().map((part) => ("receivedAt" in part ? { ...part, receivedAt: undefined } : part));
  expect(shown.length).toBeGreaterThan(0);
  expect(contentV2ToParts(recorder.content())).toEqual(shown);
});
