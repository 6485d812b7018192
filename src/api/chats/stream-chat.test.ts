import { onlineManager, QueryClient } from "@tanstack/react-query";

import { authService } from "../auth/auth-service";
import { ChatStreamError, describeError } from "../errors";
import { MO } from "../mutations";
import { QO } from "../queries";
import { refusal, serveRequests, success } from "../test-support";
import { createStreamChat, type StreamChat } from "./stream-chat";
import type { StreamFrame } from "./stream-frame";
import type { ChatTurnInput } from "./thread-request";

const input: ChatTurnInput = {
  chatId: "chat",
  answerId: "answer",
  content: "Hello",
  promptId: "prompt",
  model: "luna",
  parentId: "root",
  referencedChats: [],
};
const streamChat: StreamChat = (...turn) => createStreamChat(new QueryClient())(...turn);
const bytesOf = (text: string) => new TextEncoder().encode(text);
const frame = (event: string, data: unknown) => `event: ${event}\ndata: ${JSON.stringify(data)}\n\n`;
const text = (piece: string) => ({ data: { type: "text", index: 0, text: piece } });

/** A stream in chunks, which end anywhere. */
const streamOf = (...pieces: Uint8Array[]) =>
  new Response(
    new ReadableStream({
      start(controller) {
        pieces.forEach((piece) => controller.enqueue(piece));
        controller.close();
      },
    }),
  );

const serve = (turn: () => Response, settings: unknown = {}) =>
  serveRequests({ "GET /v2/user/settings": () => success(settings), "POST /v2/thread/unified": turn });

async function read(turn: () => Response) {
  const { sent } = serve(turn);
  const frames: StreamFrame[] = [];
  const failure = await streamChat(input, (event) => frames.push(event)).catch((error: unknown) => error);
  return { frames, failure, turns: sent.filter(({ method }) => method === "POST") };
}

afterEach(() => jest.restoreAllMocks());

test.each([
  { ends: "LF", lineEnd: "\n" },
  { ends: "CR LF", lineEnd: "\r\n" },
])("a stream with $ends may be cut anywhere, in a character too", async ({ lineEnd }) => {
  const written =
    frame("message", text("Grüße 👋🏽")) + ": still here\n\n" + frame("metadata", { payload: { model: "luna" } });
  const bytes = bytesOf(written.replaceAll("\n", lineEnd));
  const whole = [
    { event: "message", data: text("Grüße 👋🏽") },
    { event: "metadata", data: { payload: { model: "luna" } } },
  ];
  for (let cut = 0; cut <= bytes.length; cut += 1) {
    const { frames, failure } = await read(() => streamOf(bytes.slice(0, cut), bytes.slice(cut)));
    expect({ cut, frames, failure }).toEqual({ cut, frames: whole, failure: undefined });
  }
  const { frames } = await read(() => streamOf(...Array.from(bytes, (byte) => Uint8Array.of(byte))));
  expect(frames).toEqual(whole);
});

test.each([
  {
    name: "data on two lines",
    written: 'event: ad\ndata: {"ad":\ndata: {"unheardOf":1}}\n\n',
    frames: [{ event: "ad", data: { ad: { unheardOf: 1 } } }],
  },
  { name: "no name", written: "data: 1\n\n", frames: [{ event: "unknown", name: "", data: 1 }] },
  { name: "another name", written: frame("Message", 1), frames: [{ event: "unknown", name: "Message", data: 1 }] },
  { name: "no data", written: "event: message\n\n\n\n: comment\n\n", frames: [] },
  { name: "no blank line at the end", written: frame("usage", {}).trimEnd(), frames: [{ event: "usage", data: {} }] },
  {
    name: "a cut at the end",
    written: `${frame("usage", {})}event: message\ndata: {"da`,
    frames: [{ event: "usage", data: {} }],
  },
])("reads frames with $name", async ({ written, frames }) => {
  jest.spyOn(console, "warn").mockImplementation();
  await expect(read(() => streamOf(bytesOf(written)))).resolves.toMatchObject({ frames, failure: undefined });
});

test.each([
  { name: "cut JSON", frame: "event: message\ndata: {oops\n\n" },
  { name: "an unknown type of text", frame: frame("message", { data: { type: "poem", index: 0 } }) },
  { name: "a text that is no string", frame: frame("message", { data: { type: "text", index: 0, text: null } }) },
  { name: "attachments without any", frame: frame("attachments", {}) },
  { name: "nothing", frame: frame("metadata", null) },
  { name: "invalid costs", frame: frame("turnUsage", { totals: 7, tools: { web: null } }), reads: {} },
  { name: "an invalid plan", frame: frame("usage", { userPlan: { name: "PLUS" } }), reads: {} },
  { name: "a refusal without a reason", frame: frame("error", null), reads: {} },
])("of a frame with $name everything valid is still read", async ({ frame: odd, reads }) => {
  jest.spyOn(console, "warn").mockImplementation();
  const { frames, failure } = await read(() =>
    streamOf(bytesOf(frame("message", text("Hel")) + odd + frame("message", text("lo")))),
  );
  expect(failure).toBeUndefined();
  expect(frames.map(({ data }) => data)).toEqual([text("Hel"), ...(reads ? [reads] : []), text("lo")]);
});

test("the error of a broken connection says how much had arrived", async () => {
  const pieces = [bytesOf(`${frame("message", text("Hel"))}event: me`), bytesOf("ssage\n")];
  const { frames, failure } = await read(
    () =>
      new Response(
        new ReadableStream({
          pull: (stream) => (pieces.length > 0 ? stream.enqueue(pieces.shift()!) : stream.error(new Error("Lost"))),
        }),
      ),
  );
  expect(frames).toHaveLength(1);
  expect(failure).toBeInstanceOf(ChatStreamError);
  expect(failure).toMatchObject({ message: "Lost", frames: 1, pending: "event: message\n".length });
});

test("a token that has expired is renewed once for the same prompt", async () => {
  const responses = [refusal(401), streamOf(bytesOf(frame("message", text("Hi"))))];
  const { frames, turns } = await read(() => responses.shift()!);
  expect(frames).toHaveLength(1);
  expect(turns.map(({ headers }) => headers.get("authorization"))).toEqual(["Bearer token-0", "Bearer token-1"]);
  expect(turns[1]!.body).toEqual(turns[0]!.body);

  const refused = await read(() => refusal(401));
  expect(refused.turns).toHaveLength(2);
  expect(describeError(refused.failure)).toBe("Your session has expired. Please sign in again.");
});

test("a refused prompt rejects with the server's reason", async () => {
  const { failure } = await read(() => refusal(429, "RATE_LIMITED", "Slow down"));
  expect(failure).toMatchObject({ message: "Slow down", status: 429, type: "RATE_LIMITED" });
});

test("an abort ends the stream at once, with the abort's reason", async () => {
  const controller = new AbortController();
  const reason = new Error("Stopped");
  serve(() => {
    const body = new ReadableStream<Uint8Array>({
      start(stream) {
        stream.enqueue(bytesOf(frame("message", text("Hel"))));
        controller.signal.addEventListener("abort", () => stream.error(reason));
      },
    });
    return new Response(body);
  });
  const frames: StreamFrame[] = [];
  const turn = streamChat(
    input,
    (event) => {
      frames.push(event);
      setTimeout(() => controller.abort(reason));
    },
    controller.signal,
  );
  await expect(turn).rejects.toBe(reason);
  expect(frames).toHaveLength(1);
});

test("a reader that fails closes the connection", async () => {
  let isClosed = false;
  serve(() => {
    const body = new ReadableStream<Uint8Array>({
      start: (stream) => stream.enqueue(bytesOf(frame("usage", {}))),
      cancel: () => void (isClosed = true),
    });
    return new Response(body);
  });
  const turn = streamChat(input, () => {
    throw new Error("Nowhere to draw");
  });
  await expect(turn).rejects.toMatchObject({ name: "ChatStreamError", message: "Nowhere to draw" });
  expect(isClosed).toBe(true);
});

const manual = {
  focusMode: { isEnabled: true, mode: "ACADEMIC" },
  webAccess: { isEnabled: true },
  aiLanguage: "CZECH",
};

test.each([
  {
    name: "by the user's settings",
    settings: manual,
    language: "CZECH",
    metadata: {
      focusMode: "ACADEMIC",
      mcpConfig: { isEnabled: false },
      zephalMagic: false,
      webAccess: true,
      noTask: true,
    },
  },
  {
    name: "by the server's choice",
    settings: { ...manual, zephalMagic: { isEnabled: true }, tasksMode: { isEnabled: true } },
    language: "CZECH",
    metadata: { zephalMagic: true, noTask: false },
  },
  {
    name: "by the server's choice, if that was switched off only after it was sent",
    isMagic: true,
    settings: manual,
    language: "CZECH",
    metadata: { zephalMagic: true, noTask: true },
  },
])("a prompt is answered $name", async ({ isMagic, settings, language, metadata }) => {
  const { sent } = serve(() => streamOf(), settings);
  await streamChat({ ...input, isMagic, imageModel: "brush" }, () => {});
  expect(sent[1]?.headers.get("x-request-timestamp")).toMatch(/^\d{4}-\d\d-\d\dT[\d:.]+Z$/);
  expect(sent[1]?.body).toEqual({
    attachments: [],
    chatId: "chat",
    gravity_context: {
      device: { device_type: "mobile", locale: "en-US", os: "android", timezone: "UTC" },
      sessionId: "chat",
      user: { id: "user-1" },
    },
    gravity_spec: {},
    language,
    message: { childId: "answer", content: "Hello", context: "", id: "prompt", parentId: "root" },
    metadata: {
      deepResearch: false,
      noImage: false,
      preferredImageModel: "brush",
      proFinderMode: false,
      referencedChats: [],
      ...metadata,
    },
    mode: "UNIFIED_CHAT",
    model: "luna",
  });
});

test("an abort doesn't wait for a token that is slow to come", async () => {
  const controller = new AbortController();
  const { sent } = serve(() => streamOf());
  jest.spyOn(authService, "getIdToken").mockReturnValue(new Promise(() => {}));
  const turn = streamChat(input, () => {}, controller.signal);
  setTimeout(() => controller.abort());
  await expect(turn).rejects.toThrow("aborted");
  expect(sent).toEqual([]);
});

test("the next prompt doesn't wait for the settings again", async () => {
  const { sent } = serve(() => streamOf());
  const send = createStreamChat(new QueryClient());
  await send(input, () => {});
  await send(input, () => {});
  expect(sent.map(({ method }) => method)).toEqual(["GET", "POST", "POST"]);
});

test("a choice made while the settings load counts for the prompt that waits for them", async () => {
  const answered = Promise.withResolvers<void>();
  const { sent } = serveRequests({
    "GET /v2/user/settings": () => success({ zephalMagic: { isEnabled: true } }),
    "POST /v2/user/settings": () => answered.promise.then(() => success({})),
    "POST /v2/thread/unified": () => streamOf(),
  });
  const queryClient = new QueryClient();
  const turn = createStreamChat(queryClient)(input, () => {});
  const choice = queryClient.getMutationCache().build(queryClient, MO.UserSettingsUpdate);
  const change = choice.execute({ body: { zephalMagic: { isEnabled: false } } });
  await turn.finally(answered.resolve);
  await change;
  queryClient.clear();
  const { body } = sent.find(({ path }) => path === "/v2/thread/unified")!;
  expect(body).toMatchObject({ metadata: { zephalMagic: false } });
});

test("a prompt doesn't wait with a screen's settings for a connection", async () => {
  const { sent } = serve(() => streamOf());
  const queryClient = new QueryClient();
  onlineManager.setOnline(false);
  try {
    void queryClient.prefetchQuery(QO.UserSettings);
    await createStreamChat(queryClient)(input, () => {});
    expect(sent.map(({ method }) => method)).toEqual(["GET", "POST"]);
  } finally {
    onlineManager.setOnline(true);
    queryClient.clear();
  }
});
