import { setTimeout as pause } from "node:timers/promises";

import { RESPONSE_ALREADY_SENT } from "@hono/node-server/utils/response";
import { type MiddlewareHandler, Hono } from "hono";

import type { UserSettings, UserStatus } from "../src/api/generated/types.gen.ts";
import { type Env, found, HttpError, httpErrorResponse } from "./api.ts";
import { seededState } from "./seeds/seeds.ts";
import { accountByEmail, expireTokens, SignInError } from "./sign-in/accounts.ts";
import type { Server } from "./state.ts";

/** What happens to the next calls of a path. `*` stands for one piece of it. */
type Rule = {
  path: string;
  method?: string;
  times?: number;
  /** In milliseconds. Alone it only slows the call down. */
  delay?: number;
  status?: number;
  type?: string;
  message?: string;
  /** The whole response: a text, sent as HTML, or JSON. */
  body?: unknown;
  /** The connection breaks before the call is carried out. */
  isLost?: boolean;
  /** The call is carried out, but the connection breaks before its response is complete. */
  isResponseLost?: boolean;
};
type RecordedCall = { method: string; path: string; query: Record<string, string>; body?: unknown; at: number };

const CALLS_KEPT = 1000;
const SECRETS = /^(password|newPassword|idToken|refresh_token|firebaseToken|oobCode|postBody)$/;
const BASES = /^\/(vexor\/api|functions|identitytoolkit\.googleapis\.com)(?=\/)/;

/** A call that is still waiting doesn't keep a stopped server's process alive. */
const wait = (ms: number) => pause(ms, undefined, { ref: false });
const withoutSecrets = (record: Record<string, unknown>) =>
  Object.fromEntries(Object.entries(record).map(([key, value]) => [key, SECRETS.test(key) ? "(hidden)" : value]));

function matches({ path, method }: { path: string; method?: string }, call: { path: string; method: string }) {
  const pattern = path
    .replace(BASES, "")
    .split("*")
    .map((piece) => piece.replace(/[.+?^${}()|[\]\\]/g, "\\$&"))
    .join("[^/]+");
  return (!method || method === call.method) && new RegExp(`^${pattern}$`).test(call.path);
}

/** Lets tests list the calls so far and make the next ones fail. `watch` has to run before all routes. */
export function testSwitches(server: Server, app: Hono<Env>): { watch: MiddlewareHandler<Env>; routes: Hono<Env> } {
  let calls: RecordedCall[] = [];
  let rules: Rule[] = [];

  const watch: MiddlewareHandler<Env> = async (c, next) => {
    if (c.req.method === "OPTIONS" || c.req.path.startsWith("/test/")) return next();
    const call = { method: c.req.method, path: c.req.path.replace(BASES, "") };
    const isJson = c.req.header("content-type")?.includes("json");
    const body = isJson ? withoutSecrets(await c.req.json<Record<string, unknown>>().catch(() => ({}))) : undefined;
    calls = [
      ...calls.slice(1 - CALLS_KEPT),
      { ...call, query: withoutSecrets(c.req.query()) as Record<string, string>, body, at: Date.now() },
    ];

    const rule = rules.find((each) => matches(each, call));
    if (!rule) return next();
    rule.times = (rule.times ?? 1) - 1;
    if (rule.times <= 0) rules = rules.filter((each) => each !== rule);

    if (rule.delay) await wait(rule.delay);
    if (rule.isResponseLost) {
      await next();
      // If no part of the response arrived, a browser would repeat the request by itself.
      const { outgoing } = c.env;
      outgoing.writeHead(200, Object.fromEntries(c.res.headers));
      outgoing.write(" ", () => outgoing.destroy());
      // Hono replaces a response by a copy of the new one, and would then send that copy too.
      c.res = undefined;
      c.res = RESPONSE_ALREADY_SENT;
      return;
    }
    if (rule.isLost) {
      c.env.outgoing.destroy();
      return c.body(null);
    }
    const { status = 200, type, message = "This call was made to fail.", body: responseBody } = rule;
    if (typeof responseBody === "string") return c.html(responseBody, status as 200);
    if (responseBody !== undefined) return c.json(responseBody, status as 200);
    if (!rule.status) return next();
    if (c.req.path.includes("googleapis")) throw new SignInError(type);
    return httpErrorResponse(c, new HttpError(status, type, message));
  };

  const accountOf = (email = "demo@zephal.test") =>
    found(accountByEmail(server.state, email), "USER_NOT_FOUND", "account");

  const hasOperation = ({ path = "", method }: Rule) =>
    app.routes.some((route) => {
      const pattern = route.path
        .replace(BASES, "")
        .replace(/:\w+(?:\{(.+?)\})?/g, (_, own = "[^/]+") => own)
        .replace(/\*$/, ".+");
      const isAsked = method ? method === route.method : route.method !== "ALL";
      return isAsked && new RegExp(`^${pattern}$`).test(path.replace(BASES, ""));
    });

  const routes = new Hono<Env>();
  routes.get("/test/calls", (c) => {
    const { path, method } = c.req.query();
    return c.json(path ? calls.filter((call) => matches({ path, method }, call)) : calls);
  });
  routes.post("/test/calls/forget", (c) => {
    calls = [];
    return c.json({});
  });
  routes.post("/test/next", async (c) => {
    const rule = await c.req.json<Rule>();
    // A mistyped path would match no call, and its test would pass whatever the app does.
    if (!hasOperation(rule))
      throw new HttpError(400, "BAD_REQUEST", `The server has no ${rule.method ?? "operation"} at "${rule.path}".`);
    rules.push(rule);
    return c.json({});
  });
  routes.post("/test/expire-tokens", async (c) => {
    const { email } = await c.req.json<{ email?: string }>();
    expireTokens(server.state, accountOf(email));
    return c.json({});
  });
  routes.post("/test/user", async (c) => {
    type Change = { email?: string; status?: UserStatus; settings?: UserSettings };
    const { email, status, settings } = await c.req.json<Change>();
    const user = found(server.state.users.get(accountOf(email).localId), "USER_NOT_FOUND", "user");
    Object.assign(user.status, status);
    Object.assign(user.settings, settings);
    return c.json({});
  });
  routes.post("/test/pace", async (c) => {
    server.pace = (await c.req.json<{ times: number }>()).times;
    return c.json({});
  });
  routes.post("/test/reset", (c) => {
    calls = [];
    rules = [];
    server.pace = 1;
    server.state = seededState(server.origin);
    return c.json({});
  });
  return { watch, routes };
}
