import { useEffect, useState, useSyncExternalStore } from "react";
import { ScrollView, Text } from "react-native";
import { SafeAreaProvider } from "react-native-safe-area-context";

import { getTextFromParts } from "@/chat/parts/message-part";
import { createBlockParser } from "@/markdown/block-parser";
import { BlockViews } from "@/markdown/views/block-views";
import { MarkdownProvider, MEASURES, TONES } from "@/markdown/views/markdown-context";

import { createFakeChat, longAnswer, startAnswer, type FakeChat, type FakeStream } from "./fake-chat";
import { SampleConversation } from "./sample-conversation";

const LENGTH = 100_000;
/** The lengths of the answer at which updates are timed. */
const PLACES = { beginning: 3000, end: LENGTH - 3000 };
const TIMED_UPDATES = 15;
const PIECE = 60;

const PUBLISHED_EVERY_MS = 45;
/** The whole answer arrives in about ten seconds. */
const FAST_PIECE = 450;

type Drawing = "rows" | "whole";

const fill = (start: string, line: string) => start + line.repeat(LENGTH / line.length);

/** An answer with all kinds of markdown, and one for each kind that could become slow when it is long. */
const ANSWERS = {
  mixed: longAnswer(LENGTH),
  list: fill("", "- The **harbour** wakes at `5:00`, before the town does\n"),
  table: fill("| Hour | Boats | Notes |\n|---:|---:|---|\n", "| 5 | 12 | The **first** boats are back |\n"),
  paragraph: fill("", "The **harbour** wakes at `5:00`, before the town does. "),
};
type Kind = keyof typeof ANSWERS;
type Timings = { beginning: number; end: number; ratio: number };

export type StreamBenchResult = {
  /** How long one update takes, in ms of script and layout, while the list is scrolled to its end. */
  update: Record<Kind | "whole", Timings>;
  /** The longest frame while the whole answer arrives, in ms. */
  longestFrame: number;
};

const nextFrame = () => new Promise<number>((resolve) => requestAnimationFrame(resolve));
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0;

const WHOLE_LOOK = { measures: MEASURES.default, tone: TONES.default, citations: [], openLink: () => {} };

/** For comparison: parses and draws the whole text again at each update. */
function WholeAnswer({ stream }: { stream: FakeStream }) {
  const text = getTextFromParts(useSyncExternalStore(stream.subscribe, stream.get));
  return (
    <ScrollView testID="whole" style={{ flex: 1 }}>
      <MarkdownProvider value={WHOLE_LOOK}>
        <BlockViews blocks={createBlockParser()(text, false)} />
      </MarkdownProvider>
    </ScrollView>
  );
}

function scrollToEnd() {
  const content = document.querySelector(".legend-list-content-container, [data-testid=whole] > div");
  const scroller = content?.parentElement;
  if (scroller) scroller.scrollTop = scroller.scrollHeight;
}

async function timeUpdates({ stream }: FakeChat, answer: string, place: number): Promise<number> {
  const show = (length: number) => stream.set([{ type: "text", text: answer.slice(0, length) }]);
  show(place);
  for (let settling = 0; settling < 10; settling++) {
    scrollToEnd();
    await pause(100);
  }
  const timings: number[] = [];
  for (let update = 1; update <= TIMED_UPDATES; update++) {
    await nextFrame();
    const start = performance.now();
    show(place + update * PIECE);
    // React draws in the microtasks that follow; reading a height makes the browser lay the text out.
    await Promise.resolve();
    scrollToEnd();
    timings.push(performance.now() - start);
  }
  return median(timings);
}

async function longestFrameOf({ stream }: FakeChat, answer: string): Promise<number> {
  let longest = 0;
  let isDone = false;
  const watch = async () => {
    let last = await nextFrame();
    while (!isDone) {
      const now = await nextFrame();
      longest = Math.max(longest, now - last);
      last = now;
    }
  };
  const watching = watch();
  for (let length = 0; length < answer.length; length += FAST_PIECE) {
    stream.set([{ type: "text", text: answer.slice(0, length + FAST_PIECE) }]);
    await pause(PUBLISHED_EVERY_MS);
  }
  isDone = true;
  await watching;
  return longest;
}

async function measure(show: (drawing: Drawing, chat: FakeChat) => void): Promise<StreamBenchResult> {
  const begin = async (drawing: Drawing) => {
    const chat = createFakeChat(0);
    startAnswer(chat, "Tell me everything");
    show(drawing, chat);
    await pause(1500);
    return chat;
  };
  const time = async (drawing: Drawing, kind: Kind): Promise<Timings> => {
    const chat = await begin(drawing);
    const beginning = await timeUpdates(chat, ANSWERS[kind], PLACES.beginning);
    const end = await timeUpdates(chat, ANSWERS[kind], PLACES.end);
    return { beginning, end, ratio: end / beginning };
  };
  const update = {
    mixed: await time("rows", "mixed"),
    list: await time("rows", "list"),
    table: await time("rows", "table"),
    paragraph: await time("rows", "paragraph"),
    whole: await time("whole", "mixed"),
  };
  return { update, longestFrame: await longestFrameOf(await begin("rows"), ANSWERS.mixed.slice(0, LENGTH)) };
}

/** Streams a long answer into the conversation and leaves its timings in `globalThis.streamBench`. */
export function StreamBench() {
  const [shown, setShown] = useState<{ drawing: Drawing; chat: FakeChat }>();
  const [result, setResult] = useState<StreamBenchResult>();

  useEffect(() => {
    void measure((drawing, chat) => setShown({ drawing, chat })).then((timings) => {
      Object.assign(globalThis, { streamBench: timings });
      setResult(timings);
    });
  }, []);

  if (result) return <Text>{JSON.stringify(result, null, 2)}</Text>;
  if (!shown) return null;
  return (
    <SafeAreaProvider>
      {shown.drawing === "rows" ? (
        <SampleConversation key={shown.chat.id} chat={shown.chat} />
      ) : (
        <WholeAnswer stream={shown.chat.stream} />
      )}
    </SafeAreaProvider>
  );
}
