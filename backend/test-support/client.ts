/*
 * Lets tests use the server over HTTP as a signed-in client. `signIn` trades an address and a
 * password for a session and returns functions that send its current token along. The answer to a
 * prompt is a stream of events: `parseFrames` splits its text into typed frames, from which
 * `deltasIn` and `textIn` pick the content.
 */
import { randomUUID } from "node:crypto";

import type { StreamDelta, ThreadEvents } from "../../src/api/generated/types.gen.ts";

type Result = { status: number; data: any };
/**
 * A union with one member for each event, so that checking `event` also narrows the type of
 * `data`.
 */
export type Frame = { [Event in keyof ThreadEvents]: { event: Event; data: ThreadEvents[Event] } }[keyof ThreadEvents];
type Prompt = { content: string; chatId?: string; parentId?: string; id?: string; projectId?: string };

/**
 * A failing status doesn't throw: it is returned beside the parsed body.
 */
async function post(url: string, body: unknown, headers: Record<string, string> = {}) {
  const response = await fetch(url, {
    method: "POST",
    headers: { "content-type": "application/json", ...headers },
    body: JSON.stringify(body),
  });
  return { status: response.status, data: (await response.json()) as any };
}

/**
 * Expects an event line followed by one data line in each frame, with a blank line after it. The
 * filter drops the empty piece behind the last one.
 */
export function parseFrames(text: string): Frame[] {
  return text
    .replaceAll("\r\n", "\n")
    .split("\n\n")
    .filter(Boolean)
    .map((frame) => {
      const [event = "", data = ""] = frame.split("\n");
      return { event: event.replace("event: ", ""), data: JSON.parse(data.replace("data: ", "")) } as Frame;
    });
}

export const deltasIn = (frames: readonly Frame[]): StreamDelta[] =>
  frames.flatMap((frame) => (frame.event === "message" ? frame.data.data : []));
/**
 * Joins the text deltas in their order. Other kinds add nothing.
 */
export const textIn = (frames: readonly Frame[]) =>
  deltasIn(frames)
    .map((delta) => (delta.type === "text" ? delta.text : ""))
    .join("");

/** A signed-in account that calls the server as the app does. */
export async function signIn(url: string, email = "demo@zephal.test", password = "zephal-demo") {
  const toolkit = (call: string, body: object) =>
    post(`${url}/identitytoolkit.googleapis.com/v1/accounts:${call}`, body);
  const session = (await toolkit("signInWithPassword", { email, password })).data;
  // Kept in a variable, since `renewToken` replaces it and later calls have to send the new one.
  let token: string = session.idToken;

  async function call(method: string, path: string, body?: unknown): Promise<Result> {
    const response = await fetch(`${url}/vexor/api${path}`, {
      method,
      headers: { authorization: `Bearer ${token}`, ...(body ? { "content-type": "application/json" } : {}) },
      body: body ? JSON.stringify(body) : undefined,
    });
    // Unwraps the `data` field that the API puts around its results, so a refusal is best
    // recognised by `status`.
    return { status: response.status, data: ((await response.json()) as any).data };
  }

  return {
    call,
    get: async (path: string) => (await call("GET", path)).data,
    post: async (path: string, body: unknown) => (await call("POST", path, body)).data,
    // Uses the refresh token of the first sign-in each time. This works after `expireTokens`, but
    // not after a password change.
    async renewToken() {
      const form = new URLSearchParams({ grant_type: "refresh_token", refresh_token: session.refreshToken });
      const response = await fetch(`${url}/securetoken.googleapis.com/v1/token`, { method: "POST", body: form });
      token = ((await response.json()) as any).id_token;
    },
    async prompt({ content, chatId = randomUUID(), parentId = "root", id = randomUUID(), projectId }: Prompt) {
      const childId = randomUUID();
      // Sends the same ids each time, so calling `ask` again repeats the same message instead of
      // adding another.
      const ask = () =>
        fetch(`${url}/vexor/api/v2/thread/unified`, {
          method: "POST",
          headers: { authorization: `Bearer ${token}`, "content-type": "application/json" },
          body: JSON.stringify({
            attachments: [],
            chatId,
            message: { id, childId, parentId, content, context: "" },
            metadata: { zephalMagic: false, referencedChats: [], projectId },
            mode: "UNIFIED_CHAT",
            model: "gpt-6-luna",
          }),
        });
      // The first request has already been sent here. `fetch` resolves once the headers are in, so
      // the body may still be streaming.
      return { chatId, id, childId, ask, response: await ask() };
    },
  };
}
