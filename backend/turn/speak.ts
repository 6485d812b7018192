/*
 * Turns the parts of a scenario into timed events on a wire. The model is settled first, then each
 * part is cut into deltas that are sent, recorded and followed by a delay, and the ad and the
 * usage come last. The parts share two counters: index numbers them for the client and the
 * recorder, and written adds up the text for the cost and for a planned break.
 */
import type { HistoryMessage, ThreadEvents, TurnUsage } from "../../src/api/generated/types.gen.ts";
import { countUsage } from "../areas/account.ts";
import { queryCostOf } from "../models.ts";
import type { Person } from "../state.ts";
import type { Turn } from "./answers.ts";
import { type AnswerPart, deltasOf } from "./parts.ts";
import { createRecorder } from "./recorder.ts";
import type { Scenario } from "./scenarios.ts";
import type { Wire } from "./wire.ts";

/** Some 80 tokens a second. */
const CHARACTERS_PER_SECOND = 340;
/**
 * Converts lengths into tokens for the usage: 420 characters count as 100 tokens.
 */
const CHARACTERS_PER_TOKEN = 4.2;
const FIRST_WORD_MS = 350;

/** So much of a delay is made up for. Whoever takes longer to answer a question doesn't hurry what follows. */
const LATEST_MS = 100;

/** Waits by the clock, so that short delays don't add up to a long one. */
function createMetronome(pace: number) {
  // The time at which the next delta is due. It moves on by the planned delays, not by the
  // measured ones.
  let due = performance.now();
  return async (ms: number) => {
    // The schedule may lag at most 100 ms behind the clock. If it stands at 1000 when the clock
    // shows 5000, a delay of 50 at pace 1 leads to 4950, so the next delta goes out at once, but
    // the lost four seconds aren't made up for.
    due = Math.max(due, performance.now() - LATEST_MS) + ms / pace;
    const wait = due - performance.now();
    if (wait > 1) await new Promise((resolve) => setTimeout(resolve, wait));
  };
}

/**
 * One whole word decides, in upper or lower case: "Fix this bug" gets the first model, "bugs"
 * alone doesn't.
 */
const chosenModel = (prompt: string) =>
  /\b(code|function|script|bug|sql|typescript|python)\b/i.test(prompt) ? "claude-sonnet-5.5" : "gpt-6-luna";

/**
 * Has a single step, which deltasOf sends twice, first as running and then as done.
 */
const choosing = (model: string): AnswerPart => ({
  type: "progress",
  name: "Zephal Magic",
  metadata: { model },
  steps: [{ id: "choose", name: "Choosing the best model", values: [{ type: "TEXT", value: model }] }],
});

function costOf(model: string, prompt: string, written: number, tools: TurnUsage["tools"] = {}): TurnUsage {
  // The tools are spread last, so an entry named llm_process among them would replace the model's
  // own.
  const used = { llm_process: { queries: queryCostOf(model), calls: 1, models: [model] }, ...tools };
  const tokens = (characters: number) => Math.round(characters / CHARACTERS_PER_TOKEN);
  return {
    totals: {
      queries: Object.values(used).reduce((sum, { queries = 0 }) => sum + queries, 0),
      input: 900 + tokens(prompt.length),
      output: tokens(written),
      cached: 640,
    },
    tools: used,
  };
}

type Speech = { turn: Turn; scenario: Scenario; wire: Wire; answer: HistoryMessage; me: Person; pace: number };

/** Sends the answer bit by bit, and stores each bit once it has been sent. */
export async function speak({ turn, scenario, wire, answer, me, pace }: Speech): Promise<void> {
  const { request, prompt } = turn;
  const isMagic = request.metadata.zephalMagic;
  const model = isMagic ? chosenModel(prompt) : request.model;
  // A speed of 0.12 gives about 41 characters a second.
  const rate = (scenario.speed ?? 1) * CHARACTERS_PER_SECOND;
  const pass = createMetronome(pace);
  const recorder = createRecorder();
  const isOver = () => !wire.isOpen() && !scenario.outlivesReader;
  const send = <Event extends keyof ThreadEvents>(event: Event, data: ThreadEvents[Event]) => wire.send(event, data);
  let index = 0;
  let written = 0;

  async function say(part: AnswerPart) {
    for (const { delta, takes } of deltasOf(part, index, rate)) {
      if (isOver()) return;
      // Counted before the check below, so the delta that crosses the limit is not sent whole.
      // With a limit of 200 and 198 characters written, a piece of 6 is the one that breaks off.
      if (delta.type === "text") written += delta.text.length;
      if (scenario.ending && written > scenario.ending.after) {
        return scenario.ending.by === "cut" ? wire.cutFrame("message", { data: delta }) : wire.breakOff();
      }
      await send("message", { data: delta });
      recorder.add(delta);
      answer.contentV2 = recorder.content();
      await pass(takes);
    }
    // The next part needs a new index, or the recorder would add it to the item of this one.
    index++;
  }

  answer.modelId = model;
  await pass(FIRST_WORD_MS);
  if (isMagic) await say(choosing(model));
  await send("metadata", { payload: { model } });
  for await (const part of scenario.answer(turn)) {
    await say(part);
    if (isOver()) return;
  }

  if (scenario.refuses) {
    await send("error", scenario.refuses);
    return wire.close();
  }
  const ad = scenario.ad?.(turn);
  if (ad) await send("ad", { ad });
  answer.usage = costOf(model, prompt, written, scenario.tools);
  await send("turnUsage", answer.usage);
  await send("usage", countUsage(me, answer.usage.totals?.queries ?? 0));
  wire.close();
}
