/*
 * Takes a request through its checks, stores the turn and then streams the answer in the
 * background. The order matters: a check can still reply with an error status, while a failure
 * after the stream has been returned can only break the connection. Nothing is stored for a
 * request that a check turns down. The set of expired ids lives as long as the route and is shared
 * by its requests.
 */
import { Hono } from "hono";

import type { ThreadRequest } from "../../src/api/generated/types.gen.ts";
import { callerOf, type Env, HttpError } from "../api.ts";
import { projectFor } from "../areas/project-access.ts";
import { logFault } from "../log.ts";
import { expireTokens } from "../sign-in/accounts.ts";
import type { Server } from "../state.ts";
import { openEventStream } from "./event-stream.ts";
import { chooseScenario } from "./scenarios.ts";
import { streamAnswer } from "./stream-answer.ts";
import { storeTurn, withoutChatRefs } from "./thread.ts";

/** POST /v2/thread/unified takes a prompt and streams its answer. */
export function turnRoute(server: Server): Hono<Env> {
  const app = new Hono<Env>();
  /** The ids of answers whose first request got a 401. The second, with a new token, is accepted. */
  const expiredOnce = new Set<string>();

  app.post("/v2/thread/unified", async (c) => {
    const { state, origin } = server;
    const { account, me } = callerOf(state, c);
    const request = await c.req.json<ThreadRequest>();
    const prompt = withoutChatRefs(request.message.content);
    const scenario = chooseScenario(prompt);

    if (scenario.expiresToken && !expiredOnce.has(request.message.childId)) {
      expiredOnce.add(request.message.childId);
      expireTokens(state, account);
      throw new HttpError(401, "TOKEN_EXPIRED", "The token has expired.");
    }
    if (scenario.httpError) throw scenario.httpError;
    const known = state.chats.get(request.chatId);
    // Has to come before storeTurn, which adds to an existing chat without asking who owns it.
    if (known && known.ownerId !== me.id) throw new HttpError(404, "CHAT_NOT_FOUND", "This chat does not exist.");
    // A known chat stays in its own project, whatever the request says.
    const projectId = known ? known.projectId : request.metadata.projectId;
    if (projectId) projectFor(state, me, projectId, "CREATE_CHATS");

    const answer = storeTurn(state, me, request);
    const stream = openEventStream(scenario, () => c.env.outgoing.destroy());
    const turn = { request, prompt, origin, state };
    // Not awaited, so that the response starts while the answer is still being made. Errors must
    // therefore be caught here, as no caller would see them.
    streamAnswer({ turn, scenario, stream, answer, me, server }).catch((error: Error) => {
      logFault("An answer", error);
      stream.loseConnection();
    });
    return c.body(stream.body, 200, {
      "content-type": "text/event-stream; charset=utf-8",
      "cache-control": "no-cache",
    });
  });
  return app;
}
