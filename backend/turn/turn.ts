import { Hono } from "hono";

import type { ThreadRequest } from "../../src/api/generated/types.gen.ts";
import { projectFor } from "../areas/project-access.ts";
import { callerOf, type Env, Refusal } from "../api.ts";
import { logFault } from "../log.ts";
import { expireTokens } from "../sign-in/accounts.ts";
import type { Service } from "../state.ts";
import { chooseScenario } from "./scenarios.ts";
import { speak } from "./speak.ts";
import { storeTurn, withoutChatRefs } from "./thread.ts";
import { openWire } from "./wire.ts";

/** POST /v2/thread/unified: one prompt in, one answer out while it is being made. */
export function turnRoute(service: Service): Hono<Env> {
  const app = new Hono<Env>();
  /** The answers that were asked for with a token that then counted as expired. */
  const askedAgain = new Set<string>();

  app.post("/v2/thread/unified", async (c) => {
    const { state, origin, pace } = service;
    const { account, me } = callerOf(state, c);
    const request = await c.req.json<ThreadRequest>();
    const prompt = withoutChatRefs(request.message.content);
    const scenario = chooseScenario(prompt);

    if (scenario.expiresToken && !askedAgain.has(request.message.childId)) {
      askedAgain.add(request.message.childId);
      expireTokens(state, account);
      throw new Refusal(401, "TOKEN_EXPIRED", "The token has expired.");
    }
    if (scenario.fails) throw scenario.fails;
    const known = state.chats.get(request.chatId);
    if (known && known.ownerId !== me.id) throw new Refusal(404, "CHAT_NOT_FOUND", "This chat does not exist.");
    const projectId = known ? known.projectId : request.metadata.projectId;
    if (projectId) projectFor(state, me, projectId, "CREATE_CHATS");

    const answer = storeTurn(state, me, request);
    const wire = openWire(scenario, () => c.env.outgoing.destroy());
    const turn = { request, prompt, origin, state };
    speak({ turn, scenario, wire, answer, me, pace }).catch((error: Error) => {
      logFault("An answer", error);
      wire.breakOff();
    });
    return c.body(wire.body, 200, { "content-type": "text/event-stream; charset=utf-8", "cache-control": "no-cache" });
  });
  return app;
}
