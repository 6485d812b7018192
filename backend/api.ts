import type { HttpBindings } from "@hono/node-server";
import { type Context, Hono } from "hono";
import type { ContentfulStatusCode } from "hono/utils/http-status";

import { checkToken } from "./sign-in/accounts.ts";
import type { Account, Person, Service, State } from "./state.ts";

export type Env = { Bindings: HttpBindings };

/** Thrown anywhere in a handler, it becomes the answer that the client's error texts are chosen by. */
export class Refusal extends Error {
  readonly status: number;
  readonly type: string | undefined;

  constructor(status: number, type: string | undefined, message: string) {
    super(message);
    this.status = status;
    this.type = type;
  }
}

export function refusalAnswer(c: Context, { status, type, message }: Refusal): Response {
  return c.json({ data: { message, type } }, status as ContentfulStatusCode);
}

export type Caller = { account: Account; me: Person };

/** Who sends this request. Refuses it when its token doesn't say. */
export function callerOf(state: State, c: Context): Caller {
  const check = checkToken(state, c.req.header("authorization")?.replace(/^Bearer /, "") ?? "");
  if ("problem" in check) throw new Refusal(401, check.problem, "Sign in to continue.");
  const me = state.people.get(check.account.localId);
  if (!me) throw new Refusal(403, "USER_NOT_INITIALIZED", "This account has not been set up.");
  return { account: check.account, me };
}

type Operation = { body?: unknown; path?: unknown; query?: unknown; url: string };
type PayloadOf<Responses> = Responses extends { 200: { data?: infer Payload } } ? Payload : never;
export type Call<O extends Operation> = Caller & {
  body: O["body"];
  path: O["path"];
  /** As it stands in the address: what is described as a number arrives as text. */
  query: { [Name in keyof NonNullable<O["query"]>]: string };
  state: State;
  service: Service;
};

/** The operations of one area, typed by the API description. */
export type Api = <O extends Operation, Responses>(
  method: "GET" | "POST" | "DELETE",
  url: O["url"],
  answer: (call: Call<O>) => PayloadOf<Responses> | Promise<PayloadOf<Responses>>,
) => void;

export function apiRoutes(service: Service, areas: readonly ((api: Api) => void)[]): Hono<Env> {
  const app = new Hono<Env>();
  const api: Api = (method, url, answer) => {
    app.on(method, url.replace(/\{(\w+)\}/g, ":$1"), async (c) => {
      const { state } = service;
      const caller = callerOf(state, c);
      const body = c.req.header("content-type")?.includes("json") ? await c.req.json() : undefined;
      const call = { ...caller, body, path: c.req.param(), query: c.req.query(), state, service };
      return c.json({ data: (await answer(call as unknown as Parameters<typeof answer>[0])) ?? {} });
    });
  };
  areas.forEach((area) => area(api));
  return app;
}

export function found<Value>(value: Value | undefined, type: string, what: string): Value {
  if (value === undefined) throw new Refusal(404, type, `This ${what} does not exist.`);
  return value;
}
