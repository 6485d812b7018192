/*
 * Sends deltas to a ZephalPartBuffer and checks the display parts it lists. The table covers how
 * deltas merge into entries, which are sorted by index and then by tool index, and when a text
 * counts as complete. The tests after it keep one buffer over several calls, because they depend
 * on what happens between deltas: when a product result becomes readable, which parts remain the
 * same objects, and what ending the answer changes. Times come from a fake clock.
 */
import type { StreamDelta } from "@/api/records";

import type { MessagePart } from "./message-part";
import { ZephalPartBuffer } from "./part-buffer";

const NOW = 1_700_000_000_000;
beforeEach(() => void jest.useFakeTimers({ now: NOW }));

const text = (index: number, piece: string): StreamDelta => ({ type: "text", index, text: piece });
const reasoning = (index: number, piece: string): StreamDelta => ({ type: "reasoning", index, reasoning: piece });
/**
 * Despite its plural name, the steps field of a delta carries one step, which the buffer merges
 * into its list.
 */
const step = (index: number, progress: Extract<StreamDelta, { type: "progress" }>["progress"]): StreamDelta => ({
  type: "progress",
  index,
  progress,
});
/**
 * The outer index is the place in the answer, the one inside the result tells apart several tools
 * at that place. Both are needed to find the entry again, since later deltas may not name the
 * tool.
 */
const tool = (
  index: number,
  toolCallResult: Extract<StreamDelta, { type: "toolCallResult" }>["toolCallResult"],
): StreamDelta => ({ type: "toolCallResult", index, toolCallResult });

/**
 * Expected back unchanged, including the null brand.
 */
const product = {
  name: "Lamp",
  brand: null,
  merchant: "Shop",
  description: "Bright",
  currency: "EUR",
  price: 80,
  regular_price: 100,
  on_sale: true,
  image_url: "https://x/lamp.png",
  click_url: "https://x/lamp",
};

/**
 * Reads the parts without completing the answer, so reasoning is still streaming and the last text
 * may hide its end.
 */
function partsOf(...deltas: StreamDelta[]) {
  const buffer = new ZephalPartBuffer();
  deltas.forEach((delta) => buffer.apply(delta));
  return buffer.parts();
}

test.each<{ name: string; deltas: StreamDelta[]; parts: MessagePart[] }>([
  {
    name: "parts in the order of their indices, whatever order they came in",
    deltas: [text(2, "B"), text(0, "A"), reasoning(1, "Hm"), text(2, "C"), reasoning(1, "m"), text(0, "")],
    parts: [
      { type: "text", text: "A" },
      { type: "reasoning", id: "reasoning-1", state: "streaming", text: "Hmm" },
      { type: "text", text: "BC" },
    ],
  },
  {
    name: "the whole text once something else follows, and hides unfinished markup only in the last text",
    deltas: [text(0, "Let me see!"), reasoning(1, "Hm"), text(2, "There!")],
    parts: [
      { type: "text", text: "Let me see!" },
      { type: "reasoning", id: "reasoning-1", state: "streaming", text: "Hm" },
      { type: "text", text: "There" },
    ],
  },
  {
    name: "another kind of part in the place of the first",
    deltas: [reasoning(0, "Hm"), text(0, "A")],
    parts: [{ type: "text", text: "A" }],
  },
  {
    name: "each step in its latest version",
    deltas: [
      step(0, { name: "Searching", icon: "GLOBE", steps: { index: 0, name: "Look", status: "IN_PROGRESS" } }),
      step(0, { steps: { index: 7, tags: ["web"], values: [{ type: "TEXT", value: "tide" }] } }),
      step(0, { icon: "BOOK", steps: { index: 0, name: "Look", status: "DONE" } }),
      step(0, { steps: { index: -1 } }),
      step(0, { steps: { name: "No index" } }),
    ],
    parts: [
      {
        type: "progress",
        name: "Searching",
        icon: "BOOK",
        metadata: undefined,
        steps: [
          { index: 0, name: "Look", status: "DONE", tags: [], values: [] },
          { index: 7, name: "", tags: ["web"], values: [{ type: "TEXT", value: "tide" }] },
        ],
      },
    ],
  },
  {
    name: "crafts, after the text of the same index",
    deltas: [
      tool(0, { function: { name: "craft_tool" }, index: 0, delta: '<craftcontent title="T">a' }),
      text(0, "Here:"),
      tool(0, { index: 0, delta: "b</craftcontent>" }),
      tool(0, { function: { name: "weather_tool" }, index: 1, result: "Rain" }),
    ],
    parts: [
      { type: "text", text: "Here:" },
      {
        type: "craft",
        craft: {
          content: "ab",
          identifier: "zephal-craft",
          language: undefined,
          status: "done",
          title: "T",
          type: "application/craft.code",
        },
      },
    ],
  },
  {
    name: "a complete craft, despite deltas without content",
    deltas: [
      tool(0, { function: { name: "craft_tool" }, index: 0 }),
      tool(0, { index: 0, delta: "One" }),
      tool(0, { index: 0, delta: " ", result: null, function: null } as never),
      tool(0, { index: 0, delta: "two" }),
    ],
    parts: [{ type: "text", text: "One two" }],
  },
  {
    name: "the whole text while a tool runs",
    deltas: [text(0, "I'll look!"), tool(1, { function: { name: "weather_tool" }, index: 0, delta: "Ra" })],
    parts: [{ type: "text", text: "I'll look!" }],
  },
  {
    name: "generated images in their sizes",
    deltas: [
      text(1, "![Sun](https://x/sun.png)"),
      tool(0, {
        function: { name: "image_generation_tool" },
        index: 0,
        result:
          '{"formattedImages":[{"url":"https://x/sun.png","width":3,"height":2},null,{"url":"https://x/no.png"}]}',
      }),
    ],
    parts: [{ type: "image", url: "https://x/sun.png", alt: "Sun", width: 3, height: 2 }],
  },
])("lists $name", ({ deltas, parts }) => expect(partsOf(...deltas)).toEqual(parts));

test("products show once their result is complete, and keep that time", () => {
  const buffer = new ZephalPartBuffer();
  const result = JSON.stringify({ isSuccess: true, usageInstructions: "", products: [product] });
  // The first closing brace ends the product, not the whole result.
  const cut = result.indexOf("}");
  const name = "product_search_tool";
  // The piece ends with a brace, so the buffer tries to parse it, but the JSON is still incomplete
  // and no part appears.
  expect(buffer.apply(tool(3, { function: { name }, index: 1, delta: result.slice(0, cut + 1) }))).toEqual([]);
  jest.setSystemTime(NOW + 10);
  const shown = [{ type: "products", id: "tool-3-1", products: [product], receivedAt: NOW + 10 }];
  // The remaining "]}" completes the JSON, so the time of arrival is taken now. The id is built
  // from both indices, as no toolCallId was sent.
  expect(buffer.apply(tool(3, { index: 1, delta: result.slice(cut + 1) }))).toEqual(shown);
  jest.setSystemTime(NOW + 20);
  // A line break doesn't end with a brace and an empty delta has no content, so neither causes
  // another parse.
  for (const delta of ["\n", ""]) expect(buffer.apply(tool(3, { index: 1, delta }))).toEqual(shown);
  // A full result replaces the collected text and is parsed again, but the new part takes over the
  // earlier receivedAt instead of the current time.
  expect(buffer.apply(tool(3, { index: 1, result }))).toEqual(shown);
});

test("magic shows its model, and the end of the answer completes reasoning and text", () => {
  const buffer = new ZephalPartBuffer();
  buffer.apply(step(0, { name: "Zephal Magic", metadata: { reason: "fast" } }));
  buffer.apply(step(1, { name: "Other" }));
  buffer.apply(reasoning(2, "Hm"));
  buffer.apply(text(3, "Hello!"));
  // Only progress parts that already exist are changed, so the magic step has to come first. The
  // model joins the metadata beside the reason, and the step with another name stays as it is.
  buffer.applyModel("luna");
  // Completing ends the growing text, which releases the "!" that could have begun an image, and
  // marks the reasoning as done.
  expect(buffer.complete()).toEqual([
    { type: "progress", name: "Zephal Magic", metadata: { reason: "fast", model: "luna" }, steps: [] },
    { type: "progress", name: "Other", steps: [] },
    { type: "reasoning", id: "reasoning-2", state: "done", text: "Hm" },
    { type: "text", text: "Hello!" },
  ]);
});

test("finished parts stay the same objects while the answer grows", () => {
  const buffer = new ZephalPartBuffer();
  // With a known size, the image below is listed with its width and height added. That enlarged
  // part, too, has to be the same object in each list.
  buffer.apply(
    tool(0, {
      function: { name: "image_generation_tool" },
      index: 0,
      result: '{"formattedImages":[{"url":"https://x/1","width":1,"height":1}]}',
    }),
  );
  buffer.apply(reasoning(0, "Hm"));
  // Six parts: the reasoning, "One ", the image, " two ", the craft and " three".
  const before = buffer.apply(text(1, "One ![](https://x/1) two <craftcontent>a</craftcontent> three"));
  const after = buffer.apply(text(1, " four"));
  expect(after).toHaveLength(before.length);
  // Compares by identity, since toEqual would also accept equal copies. Only the last text, now "
  // three four", may be a new object.
  expect(after.map((part, place) => part === before[place])).toEqual([true, true, true, true, true, false]);
});

test("the time to reply to a proposed video begins with its arrival, whatever the server's clock says", () => {
  // Counted from the tag's own timestamp, the 60,000 milliseconds would be over at 60,005, long
  // before NOW.
  const tag = '<video-tool-consent ircid="r" timeout="60000" timestamp="5"></video-tool-consent>';
  // The buffer isn't marked as saved, so its reader treats the answer as live and takes the
  // clock's time.
  expect(partsOf(text(0, tag))).toMatchObject([{ consent: { timestamp: NOW } }]);
});
