import type { HttpBindings } from "@hono/node-server";
import { type Context, Hono } from "hono";
import type { ContentfulStatusCode } from "hono/utils/http-status";

import { checkToken } from "./sign-in/accounts.ts";
import type { Account, User, Server, State } from "./state.ts";

export type Env = { Bindings: HttpBindings };

/** A handler that throws it responds with this status and type, by which the client chooses its error text. */
export class HttpError extends Error {
  readonly status: number;
  readonly type: string | undefined;

  constructor(status: number, type: string | undefined, message: string) {
    super(message);
    this.status = status;
    this.type = type;
  }
}

export function httpErrorResponse(c: Context, { status, type, message }: HttpError): Response {
  return c.json({ data: { message, type } }, status as ContentfulStatusCode);
}

export type Caller = { account: Account; me: User };

/** The user who sends this request. Throws a 401 without a valid token. */
export function callerOf(state: State, c: Context): Caller {
  const check = checkToken(state, c.req.header("authorization")?.replace(/^Bearer /, "") ?? "");
  if ("problem" in check) throw new HttpError(401, check.problem, "Sign in to continue.");
  const me = state.users.get(check.account.localId);
  if (!me) throw new HttpError(403, "USER_NOT_INITIALIZED", "This account has not been set up.");
  return { account: check.account, me };
}

type Operation = { body?: unknown; path?: unknown; query?: unknown; url: string };
type PayloadOf<Responses> = Responses extends { 200: { data?: infer Payload } } ? Payload : never;
export type Call<O extends Operation> = Caller & {
  body: O["body"];
  path: O["path"];
  /** Always text, also where the API description says number. */
  query: { [Name in keyof NonNullable<O["query"]>]: string };
  state: State;
  server: Server;
};

/** Adds an operation of the API description, which also types its request and response. */
export type AddOperation = <O extends Operation, Responses>(
  method: "GET" | "POST" | "DELETE",
  url: O["url"],
  respond: (call: Call<O>) => PayloadOf<Responses> | Promise<PayloadOf<Responses>>,
) => void;

export function apiRoutes(server: Server, areas: readonly ((on: AddOperation) => void)[]): Hono<Env> {
  const app = new Hono<Env>();
  const addOperation: AddOperation = (method, url, respond) => {
    app.on(method, url.replace(/\{(\w+)\}/g, ":$1"), async (c) => {
      const { state } = server;
      const caller = callerOf(state, c);
      const body = c.req.header("content-type")?.includes("json") ? await c.req.json() : undefined;
      const call = { ...caller, body, path: c.req.param(), query: c.req.query(), state, server };
      return c.json({ data: (await respond(call as unknown as Parameters<typeof respond>[0])) ?? {} });
    });
  };
  areas.forEach((area) => area(addOperation));
  return app;
}

/** Responds with 404 where there is no value. */
export function found<Value>(value: Value | undefined, type: string, what: string): Value {
  if (value === undefined) throw new HttpError(404, type, `This ${what} does not exist.`);
  return value;
}
