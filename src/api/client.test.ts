import { getAppCheckToken } from "@/platform/kits/app-check";
import { resetAccountStores } from "@/utils/stores";

import { useBackend } from "./server-url";
import { uploadAttachment } from "./attachments";
import { describeError } from "./errors";
import {
  deleteV1ProjectsChatChatId,
  deleteV2UserAttachmentsDeleteMultiple,
  getV1UserStatus,
  getV1UserStatusOptions,
  getV1UserStatusQueryKey,
  postV1UserFoldersPinChat,
  postV1UserHistoryInfiniteOptions,
} from "./operations";
import { authService } from "./auth/auth-service";
import { refusal, serveRequests, success } from "./test-support";

jest.mock("@/platform/media/upload-file", () => ({ uploadFile: async () => 200 }));
jest.mock("@/platform/kits/app-check", () => ({ getAppCheckToken: jest.fn(async () => "proof") }));

const STATUS = "GET /v1/user/status";
const SERVICE = "http://localhost:8787/vexor/api";
const getStatus = () => getV1UserStatus({ throwOnError: true });

afterEach(() => {
  jest.restoreAllMocks();
  useBackend.getState().setUrl(null);
});

test("a request carries the token and the version, and a type only with a body", async () => {
  const { sent } = serveRequests({
    [STATUS]: () => success({}),
    "POST /v1/user/folders/pin-chat": () => success(null),
  });
  await getStatus();
  await postV1UserFoldersPinChat({ body: { chatId: "c" }, throwOnError: true });

  const [get, post] = sent;
  expect(get?.headers.get("authorization")).toBe("Bearer token-0");
  expect(get?.headers.get("x-zephal-version")).toBeTruthy();
  expect(get?.headers.has("content-type")).toBe(false);
  expect(post?.headers.get("content-type")).toBe("application/json");
  expect(post?.body).toEqual({ chatId: "c" });
});

test("values go into the path, the query and the body", async () => {
  const { sent } = serveRequests({
    "DELETE /v1/projects/chat/a%2Fb": () => success(null),
    "DELETE /v2/user/attachments/delete/multiple": () => new Response(null, { status: 204 }),
  });
  await deleteV1ProjectsChatChatId({ path: { chatId: "a/b" }, query: { projectId: "p" }, throwOnError: true });
  const ids = { attachmentIds: ["1", "2"] };
  await deleteV2UserAttachmentsDeleteMultiple({ body: ids, query: ids, throwOnError: true });

  expect(sent.map(({ path, body }) => ({ path, body }))).toEqual([
    { path: "/v1/projects/chat/a%2Fb?projectId=p", body: undefined },
    { path: "/v2/user/attachments/delete/multiple?attachmentIds=1&attachmentIds=2", body: ids },
  ]);
});

test("an expired token is renewed once", async () => {
  const accepted: string[] = [];
  const { sent } = serveRequests({
    "POST /v1/user/folders/pin-chat": ({ headers }) =>
      accepted.includes(headers.get("authorization")!) ? success("pinned") : refusal(401, "TOKEN_EXPIRED"),
  });
  const pin = () => postV1UserFoldersPinChat({ body: { chatId: "c" }, throwOnError: true });

  accepted.push("Bearer token-1");
  await expect(pin()).resolves.toMatchObject({ data: { data: "pinned" } });
  expect(sent).toHaveLength(2);
  expect(sent[1]).toMatchObject({ method: "POST", path: sent[0]!.path, body: { chatId: "c" } });
  expect(sent[1]!.headers.get("x-zephal-version")).toBe(sent[0]!.headers.get("x-zephal-version"));

  accepted.length = 0;
  const failure = await pin().catch((error: unknown) => error);
  expect(sent).toHaveLength(4);
  expect(failure).toMatchObject({ status: 401 });
});

test("nothing is sent for a user who has signed out", async () => {
  const { sent } = serveRequests({ [STATUS]: () => success({}) });
  jest.spyOn(authService, "getIdToken").mockResolvedValue(null);
  const failure = await getStatus().catch((error: unknown) => error);
  expect(describeError(failure)).toBe("Your session has expired. Please sign in again.");
  expect(sent).toHaveLength(0);
});

test.each([
  { name: "waits for its token", sends: 0, responses: [], token: () => change("token") },
  { name: "is on its way", sends: 1, responses: [() => change(success({}))] },
  { name: "is refused", sends: 1, responses: [() => change(refusal(401))] },
  { name: "waits for a new token", sends: 1, responses: [() => refusal(401)], renewal: () => change("token") },
])("a request whose user signs out while it $name ends there", async ({ sends, responses, token, renewal }) => {
  const { sent } = serveRequests({ [STATUS]: () => responses.shift()!() });
  jest
    .spyOn(authService, "getIdToken")
    .mockImplementation(async (refused) => (refused ? renewal : token)?.() ?? "token");
  await expect(getStatus()).rejects.toThrow("Your session has expired.");
  expect(sent).toHaveLength(sends);
});
/** Somebody else signs in just then. */
function change<Result>(result: Result): Result {
  resetAccountStores();
  return result;
}

test("a hanging App Check delays only the first requests, for some seconds", async () => {
  jest.useFakeTimers();
  const { sent } = serveRequests({ [STATUS]: () => success({}) });
  let prove = (_: string) => {};
  jest.mocked(getAppCheckToken).mockReturnValueOnce(new Promise((resolve) => (prove = resolve)));
  const warned = jest.spyOn(console, "warn").mockImplementation(() => {});
  const first = getStatus();
  await jest.advanceTimersByTimeAsync(2900);
  expect(sent).toHaveLength(0);
  await jest.advanceTimersByTimeAsync(100);
  await first;
  await getStatus();
  prove("late");
  await jest.advanceTimersByTimeAsync(0);
  await getStatus();
  expect(sent.map(({ headers }) => headers.get("x-firebase-appcheck"))).toEqual([null, null, "proof"]);
  expect(warned).toHaveBeenCalledTimes(2);
});

test.each([
  { name: "offline", response: () => Promise.reject(new TypeError("Failed to fetch")), text: "Connection lost." },
  {
    name: "a truncated response",
    response: () => new Response('{"data":{"na', { headers: { "content-type": "application/json" } }),
    text: "Connection lost.",
  },
  {
    name: "a connection lost in the response",
    response: () => new Response(new ReadableStream({ start: (body) => body.error(new TypeError("Failed to fetch")) })),
    text: "Connection lost.",
  },
  { name: "a time-out", response: () => refusal(408), text: "This is taking too long." },
  {
    name: "a refusal",
    response: () => refusal(403, "STORAGE_LIMIT_EXCEEDED"),
    text: "You've reached your upload limit.",
  },
  { name: "a failure in HTML", response: () => new Response("<p>", { status: 502 }), text: "Something went wrong." },
  {
    name: "a web page in place of a response",
    response: () => new Response("<html>Log in to the hotel</html>", { headers: { "content-type": "text/html" } }),
    text: "Something went wrong.",
  },
])("$name has its text", async ({ response, text }) => {
  serveRequests({ [STATUS]: response });
  const failure = await getStatus().catch((error: unknown) => error);
  expect(describeError(failure)).toContain(text);
});

test("an abort rejects with its own reason", async () => {
  const controller = new AbortController();
  const reason = new Error("Left the screen");
  serveRequests({
    [STATUS]: ({ signal }) => {
      controller.abort(reason);
      return Promise.reject(signal?.reason as Error);
    },
  });
  await expect(getV1UserStatus({ signal: controller.signal, throwOnError: true })).rejects.toBe(reason);
});

test("a request without a response times out after 30 seconds, and the next one is sent", async () => {
  jest.useFakeTimers();
  const responses = [() => new Promise<Response>(() => {}), () => success({ userPlan: "PLUS" })];
  const { sent } = serveRequests({ [STATUS]: () => responses.shift()!() });
  const failure = getStatus().catch(describeError);
  await jest.advanceTimersByTimeAsync(29_000);
  expect(sent[0]?.signal?.aborted).toBe(false);
  await jest.advanceTimersByTimeAsync(1000);
  expect(await failure).toBe("This is taking too long. Please try again.");
  expect(sent[0]?.signal?.aborted).toBe(true);
  await expect(getStatus()).resolves.toMatchObject({ data: { data: { userPlan: "PLUS" } } });
});

test("a response that has begun has more time", async () => {
  jest.useFakeTimers();
  const slowly = new ReadableStream({
    start(body) {
      setTimeout(() => {
        body.enqueue(new TextEncoder().encode('{"data":{"userPlan":"PLUS"}}'));
        body.close();
      }, 60_000);
    },
  });
  serveRequests({ [STATUS]: () => new Response(slowly) });
  const response = getStatus().catch(describeError);
  await jest.advanceTimersByTimeAsync(60_000);
  expect(await response).toMatchObject({ data: { data: { userPlan: "PLUS" } } });
});

test("registering a file in the vault may take minutes, and its response may be empty", async () => {
  jest.useFakeTimers();
  const file = { id: "f", fileName: "atlas.pdf", mimeType: "application/pdf", uri: "file:///atlas.pdf" };
  serveRequests({
    "POST /v1/user/getPresignedUrl": () =>
      success({ signedUrls: { f: { url: "https://s.test", contentType: "a/b", fileName: "f" } } }),
    "POST /v2/user/upload": () => new Promise((resolve) => setTimeout(() => resolve(success({})), 2 * 60_000)),
  });
  const failure = uploadAttachment(file, {}, () => {}).catch(describeError);
  await jest.advanceTimersByTimeAsync(2 * 60_000);
  expect(await failure).toBeUndefined();
});

test("query keys and requests use the current address of the server", async () => {
  const { sent } = serveRequests({ [STATUS]: () => success({}) });
  expect(getV1UserStatusQueryKey()).toEqual([{ _id: "getV1UserStatus", baseUrl: SERVICE }]);
  const former = getV1UserStatusOptions();

  useBackend.getState().setUrl("https://staging.test/api");
  expect(getV1UserStatusQueryKey()).toEqual([{ _id: "getV1UserStatus", baseUrl: "https://staging.test/api" }]);
  expect(former.queryKey[0].baseUrl).toBe(SERVICE);
  await getStatus().catch(() => {});
  expect(sent.at(-1)?.path).toBe("/api/v1/user/status");
});

test("the pages of a list share a key, which differs from that of the same query without pages", () => {
  const { queryKey } = postV1UserHistoryInfiniteOptions({ body: { limit: 15, page: 1 } });
  expect(queryKey).toEqual([
    { _id: "postV1UserHistory", baseUrl: SERVICE, _infinite: true, body: { limit: 15, page: 1 } },
  ]);
});
