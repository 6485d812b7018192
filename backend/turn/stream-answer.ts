/*
 * Plays a scenario on an event stream and fills in the stored answer at the same time. Deltas pass
 * through three steps in a fixed order: they are sent, added to the recorder and followed by a
 * wait. The answer thus never holds a delta whose sending hasn't finished. After the last part
 * come either the error event or the ad and the usage, and then the stream is closed.
 */
import { setTimeout as pause } from "node:timers/promises";

import type { HistoryMessage, ThreadEvents, TurnUsage } from "../../src/api/generated/types.gen.ts";
import { countUsage } from "../areas/account.ts";
import { queryCostOf } from "../models.ts";
import type { Server, User } from "../state.ts";
import type { Turn } from "./answers.ts";
import type { EventStream } from "./event-stream.ts";
import { type AnswerPart, deltasOf } from "./parts.ts";
import { createRecorder } from "./recorder.ts";
import type { Scenario } from "./scenarios.ts";

/** Some 80 tokens a second. */
const CHARACTERS_PER_SECOND = 340;
const CHARACTERS_PER_TOKEN = 4.2;
const FIRST_WORD_MS = 350;

/** At most this much lost time is caught up. After a long wait for a consent, the answer goes on at its usual speed. */
const MAX_CATCH_UP_MS = 100;

/** Waits for the given times in total: when one wait takes too long, the next are shorter. */
function createPacer(server: Server) {
  let due = performance.now();
  return async (ms: number) => {
    // A pace of 0 halts the answer until the pace is raised. Without this loop, the division below
    // would give an endless delay.
    while (server.pace === 0) await pause(20);
    // At pace 2, a step of 650 ms takes 325. If the schedule is 40 ms late, the next deltas of 16
    // ms go out without a wait until it has caught up with the clock.
    due = Math.max(due, performance.now() - MAX_CATCH_UP_MS) + ms / server.pace;
    const wait = due - performance.now();
    if (wait > 1) await pause(wait);
  };
}

const magicModelFor = (prompt: string) =>
  /\b(code|function|script|bug|sql|typescript|python)\b/i.test(prompt) ? "claude-sonnet-5.5" : "gpt-6-luna";

const magicProgress = (model: string): AnswerPart => ({
  type: "progress",
  name: "Zephal Magic",
  metadata: { model },
  steps: [{ id: "choose", name: "Choosing the best model", values: [{ type: "TEXT", value: model }] }],
});

function costOf(model: string, prompt: string, characterCount: number, tools: TurnUsage["tools"] = {}): TurnUsage {
  const used = { llm_process: { queries: queryCostOf(model), calls: 1, models: [model] }, ...tools };
  const tokens = (characters: number) => Math.round(characters / CHARACTERS_PER_TOKEN);
  return {
    totals: {
      queries: Object.values(used).reduce((sum, { queries = 0 }) => sum + queries, 0),
      input: 900 + tokens(prompt.length),
      output: tokens(characterCount),
      cached: 640,
    },
    tools: used,
  };
}

type StreamAnswerOptions = {
  turn: Turn;
  scenario: Scenario;
  stream: EventStream;
  /**
   * The same object that the chat holds. It is changed in place, so the chat has the growing
   * content at once.
   */
  answer: HistoryMessage;
  me: User;
  /**
   * Passed whole, because its pace is read anew at each wait and may change during an answer.
   */
  server: Server;
};

/** Sends an answer delta by delta, and stores each delta once it has been sent. */
export async function streamAnswer({ turn, scenario, stream, answer, me, server }: StreamAnswerOptions): Promise<void> {
  const { request, prompt } = turn;
  const isMagic = request.metadata.zephalMagic;
  const model = isMagic ? magicModelFor(prompt) : request.model;
  const rate = (scenario.speed ?? 1) * CHARACTERS_PER_SECOND;
  const wait = createPacer(server);
  const recorder = createRecorder();
  // When the scenario continues after a disconnect, the deltas are still recorded to the end, as a
  // closed stream ignores what is sent.
  const isOver = () => !stream.isOpen() && !scenario.continuesAfterDisconnect;
  const send = <Event extends keyof ThreadEvents>(event: Event, data: ThreadEvents[Event]) => stream.send(event, data);
  let index = 0;
  let written = 0;

  async function sendPart(part: AnswerPart) {
    for (const { delta, takes } of deltasOf(part, index, rate)) {
      // Asked before each delta, since the client may have left during the last wait.
      if (isOver()) return;
      if (delta.type === "text") written += delta.text.length;
      if (scenario.ending && written > scenario.ending.after) {
        return scenario.ending.by === "cut" ? stream.cutFrame("message", { data: delta }) : stream.loseConnection();
      }
      await send("message", { data: delta });
      recorder.add(delta);
      answer.contentV2 = recorder.content();
      await wait(takes);
    }
    index++;
  }

  answer.modelId = model;
  await wait(FIRST_WORD_MS);
  if (isMagic) await sendPart(magicProgress(model));
  await send("metadata", { payload: { model } });
  for await (const part of scenario.answer(turn)) {
    await sendPart(part);
    // A planned break has closed the stream as well, so such an answer ends here without usage.
    if (isOver()) return;
  }

  // The parts sent so far stay in the stored answer, but no usage is added to it.
  if (scenario.errorEvent) {
    await send("error", scenario.errorEvent);
    return stream.close();
  }
  const ad = scenario.ad?.(turn);
  if (ad) await send("ad", { ad });
  // Only text has been counted in written, so reasoning, progress and tool output add no output
  // tokens.
  answer.usage = costOf(model, prompt, written, scenario.tools);
  await send("turnUsage", answer.usage);
  await send("usage", countUsage(me, answer.usage.totals?.queries ?? 0));
  stream.close();
}
