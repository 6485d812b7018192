import { Hono } from "hono";

import type { ThreadEvents, ThreadRequest } from "../../src/api/generated/types.gen.ts";
import { countUsage } from "../areas/account.ts";
import { callerOf, type Env, Refusal } from "../api.ts";
import { expireTokens } from "../sign-in/accounts.ts";
import type { Service } from "../state.ts";
import { deltasOf } from "./parts.ts";
import { createRecorder } from "./recorder.ts";
import { chooseScenario } from "./scenarios.ts";
import { storeTurn, withoutChatRefs } from "./thread.ts";
import { openWire } from "./wire.ts";

/** Some 80 tokens a second. */
const CHARACTERS_PER_SECOND = 340;
const THINKING_MS = 350;

/** POST /v2/thread/unified: one prompt in, one answer out as it is made. */
export function turnRoute(service: Service): Hono<Env> {
  const app = new Hono<Env>();
  /** Prompts that were answered with an expired token once. */
  const refusedOnce = new Set<string>();

  app.post("/v2/thread/unified", async (c) => {
    const { state, origin } = service;
    const { account, me } = callerOf(state, c);
    const request = await c.req.json<ThreadRequest>();
    const prompt = withoutChatRefs(request.message.content);
    const scenario = chooseScenario(prompt);

    if (scenario.expiresToken && !refusedOnce.has(request.message.childId)) {
      refusedOnce.add(request.message.childId);
      expireTokens(state, account);
      throw new Refusal(401, "TOKEN_EXPIRED", "The token has expired.");
    }
    if (scenario.fails) throw scenario.fails;

    const chat = state.chats.get(request.chatId);
    if (chat && chat.ownerId !== me.id) throw new Refusal(403, "UNAUTHORIZED", "This chat belongs to somebody else.");

    const { answer } = storeTurn(state, me, request);
    const recorder = createRecorder();
    const gone = new AbortController();
    const wire = openWire(scenario, () => gone.abort());
    const send = <Event extends keyof ThreadEvents>(event: Event, data: ThreadEvents[Event]) => wire.send(event, data);

    async function speak() {
      const rate = (scenario.speed ?? 1) * CHARACTERS_PER_SECOND;
      let due = performance.now();
      const pass = async (ms: number) => {
        due += ms / service.pace;
        const wait = due - performance.now();
        if (wait > 1) await new Promise((resolve) => setTimeout(resolve, wait));
      };

      await pass(THINKING_MS);
      answer.modelId = request.model;
      await send("metadata", { payload: { model: request.model } });

      let index = 0;
      let written = 0;
      for await (const part of scenario.answer({ request, prompt, origin, state, signal: gone.signal })) {
        for (const { delta, takes } of deltasOf(part, index, rate)) {
          if (!wire.isOpen()) return;
          if (delta.type === "text") written += delta.text.length;
          if (scenario.ending && written > scenario.ending.after) {
            return scenario.ending.by === "cut" ? wire.cutFrame("message", { data: delta }) : wire.breakOff();
          }
          await send("message", { data: delta });
          recorder.add(delta);
          answer.contentV2 = recorder.content();
          await pass(takes);
        }
        index++;
      }
      if (scenario.refuses) await send("error", scenario.refuses);
      const output = Math.round(written / 4.2);
      const input = 900 + Math.round(prompt.length / 4.2);
      const tools = { llm_process: { queries: 1, calls: 1, models: [request.model] }, ...scenario.tools };
      const queries = Object.values(tools).reduce((sum, tool) => sum + (tool.queries ?? 0), 0);
      answer.usage = { totals: { queries, input, output, cached: 640 }, tools };
      await send("turnUsage", answer.usage);
      await send("usage", countUsage(me, queries));
      wire.close();
    }

    speak().catch((error: Error) => {
      console.error(`An answer failed: ${error.message}`);
      wire.breakOff();
    });
    return c.body(wire.body, 200, { "content-type": "text/event-stream; charset=utf-8", "cache-control": "no-cache" });
  });
  return app;
}
