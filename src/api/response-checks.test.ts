/*
 * Sends every generated operation through the configured client and checks how its response is
 * read. `GOOD_ANSWERS` drives the tests: it supplies the valid payloads, and its nulls mark
 * operations whose response may be empty. `send` puts a response in the shared variable `response`
 * and calls the operation, so calls have to run one after another. Variants of the good payloads
 * then show what is tolerated, such as unknown fields, invalid list items and null lists, and what
 * has to fail.
 */
import { QueryClient } from "@tanstack/react-query";

import { describeError } from "./errors";
import "./client";
import * as sdk from "./generated/sdk.gen";
import { QOI } from "./paged-queries";
import { serveRequests, success } from "./test-support";

/**
 * The records here hold only fields that must survive reading, since the results are compared with
 * them by `toEqual`.
 */
const chat = { id: "c", title: "Tides", updatedAt: 1 };
const folders = { tree: [{ id: "f", name: "Work", chats: [chat] }] };
/** Prompts send it back, so what the app doesn't read has to stay in it. */
const file = { id: "a", type: "FILE", fileName: "a.pdf", language: "ENGLISH", metadata: { size: null, pages: 3 } };
const member = { id: "m", email: "m@test", role: "OWNER" };
const project = { id: "p", name: "Trip", userRole: "OWNER", members: [{ id: "m" }], chats: ["c"] };
/**
 * One part of each kind is enough to notice a schema that drops a nested field, such as the values
 * of a search step.
 */
const message = {
  id: "m",
  parentId: null,
  childrenId: ["n"],
  role: "assistant",
  timestamp: "2026-01-01T00:00:00Z",
  contentV2: [
    { type: "TEXT", text: "High water" },
    { type: "PROGRESS", name: "search", steps: [{ id: "1", values: [{ type: "TEXT", value: "tides" }], more: 1 }] },
    { type: "TOOL_RESULT", toolResults: [{ function: { name: "web" }, content: "{}" }] },
  ],
  usage: { tools: { web: { calls: 1 } } },
};

/**
 * A plain copy of the module, so that operations can be called by name. Its keys also type
 * `GOOD_ANSWERS`: a newly generated operation without an entry there is a type error.
 */
const operations = { ...sdk };

/** A valid response of each operation; null if the app reads nothing of it. */
const GOOD_ANSWERS: Record<keyof typeof operations, unknown> = {
  postV1UserHistory: { history: [chat] },
  postV1UserHistorySearch: { history: [chat] },
  deleteV1UserHistoryChatId: null,
  getV1UserHistoryChatId: { thread: { m: message } },
  postV1UserFoldersListFolderTree: folders,
  postV1UserFoldersCreateFolder: folders,
  postV1UserFoldersUpdateFolderTree: folders,
  postV1UserFoldersDeleteFolderTree: folders,
  getV1UserFoldersGetPinnedChats: { pinnedChatHistory: [chat] },
  postV1UserFoldersPinChat: null,
  postV1UserFoldersUnpinChat: null,
  postV1UserShareChat: { sharedChatId: "s" },
  postV1UserShareChatHistory: {
    history: [{ chatId: "s", updatedAt: 1 }, { chatId: "t", updatedAt: "2026-01-01T00:00:00Z" }, { chatId: "u" }],
    hasMore: false,
  },
  deleteV1UserShareChatSharedChatId: null,
  getV1UserCraftsManage: {
    crafts: [
      { id: "k", updatedAt: 1, craft: { attributes: { title: "Sea" } } },
      { id: "l", updatedAt: "2026-01-01T00:00:00Z", craft: {} },
    ],
    pagination: { hasNextPage: true },
  },
  deleteV1UserCraftsShare: null,
  postV1UserCraftsShare: { id: "k" },
  getV1UserCraftsCheck: { id: "k" },
  getV2Projects: { projects: [project, { id: "q" }] },
  getV2ProjectsId: { project, memory: null },
  postV1ProjectsCreate: project,
  postV1ProjectsUpdate: { project },
  postV1ProjectsGenerateChatConversionMetadata: { title: "Trip" },
  postV1ProjectsConvertChat: { project },
  deleteV1ProjectsId: null,
  postV2ProjectsIdReindexFiles: { status: "STARTED" },
  postV2ProjectsHistoryId: {
    threads: [{ ...chat, type: "OWNED" }],
    counts: { my_threads: 1, shared_threads: 0 },
    pagination: { hasMore: false, offset: 0, limit: 20 },
  },
  deleteV1ProjectsChatChatId: null,
  postV1ProjectsChatRename: null,
  postV1ProjectsChatShare: null,
  postV1ProjectsChatUnshare: null,
  postV1ProjectsChatFork: { forkedChatId: "c" },
  postV1ProjectsDeleteChatsInBulk: null,
  getV1ProjectsMembersList: { members: [member] },
  postV1ProjectsMembersInvite: null,
  postV1ProjectsMembersUpdate: null,
  postV1ProjectsMembersRemove: null,
  getV1ProjectsMembersListTeamMembers: { members: [{ id: "m" }] },
  getV1ProjectsInvitationsList: {
    invitations: [
      {
        invitationId: "i",
        projectId: "p",
        projectName: "Trip",
        inviterInfo: { name: "Ben" },
        roleOffered: "VIEWER",
        invitedAt: 1,
      },
    ],
  },
  postV1ProjectsInvitationsAccept: null,
  postV1ProjectsInvitationsResend: null,
  postV1ProjectsInvitationsDismiss: null,
  postV1ProjectsSharingPublic: null,
  postV1ProjectsSharingUpdate: null,
  getV1ProjectsSharingStatus: { isPubliclyAccessible: true },
  getV1ProjectsPermissionsList: { permissions: { EDIT_PROJECT: true } },
  postV1ProjectsFork: { newProjectId: "q" },
  getV1UserStatus: { userPlan: "PLUS", features: { zephal: { limit: 10, usage: 1 } } },
  deleteV1UserAccount: null,
  getV2UserSettings: { zephalMagic: { isEnabled: true }, aiLanguage: "CZECH" },
  postV2UserSettings: null,
  postV1UserEmailVerification: null,
  postV1UserSurveyCollectSurveyData: null,
  postV1UserGetPresignedUrl: { signedUrls: { a: { url: "https://s.test", contentType: "a/b", fileName: "a" } } },
  postV2UserUpload: { attachment: file },
  deleteV2UserAttachmentsDeleteSingle: null,
  deleteV2UserAttachmentsDeleteMultiple: null,
  postV1UserVaultList: { attachments: [file], storageInfo: { used: 1 }, total: 1 },
  postV1ThreadMessage: null,
};

/** Of an upload the app reads the response only if the file belongs to a message. */
const mayBeEmpty = (name: keyof typeof operations) => GOOD_ANSWERS[name] === null || name === "postV2UserUpload";

/**
 * A network that asks for a login answers with its own page and status 200, so the status alone
 * doesn't reveal the failure.
 */
const PAGE = "<html><title>Welcome to the hotel's network</title></html>";
/**
 * These are functions because the body of a `Response` can be read only once; every request needs
 * a new one.
 */
const EMPTY: Record<string, () => Response> = {
  "an empty body": () => new Response(""),
  "an empty body that says so": () => new Response(null, { headers: { "Content-Length": "0" } }),
  "no body": () => new Response(null, { status: 204 }),
  "an empty record": () => Response.json({}),
  "an empty list": () => Response.json([]),
};
/**
 * These fail for every operation, even one whose response the app doesn't read: they don't show
 * that the request reached the server.
 */
const SPOILED: Record<string, () => Response> = {
  "a network's login page": () => new Response(PAGE, { headers: { "Content-Type": "text/html" } }),
  // Here the whole body is null. A null inside `data`, as `success(null)` sends it, is accepted
  // from operations that may respond with nothing.
  null: () => Response.json(null),
};
/**
 * Sent inside `data`, so the response looks right from outside and only its payload is wrong.
 */
const SPOILED_PAYLOADS = [null, "OK", 7];

/**
 * Read at the time of each request, so a test can change it between two calls.
 */
let response: () => Response;
beforeEach(() => {
  serveRequests({});
  // Calling `response` here, rather than storing its result, gives each request an unread body.
  jest.mocked(fetch).mockImplementation(async () => response());
});
afterEach(() => jest.restoreAllMocks());

const operationNames = Object.keys(GOOD_ANSWERS) as (keyof typeof operations)[];
/**
 * One path serves all operations, as it contains each id that their addresses may need. Operations
 * whose name starts with "get" have no body, because `fetch` refuses one in a GET request.
 */
const send = (name: keyof typeof operations, given: () => Response) => {
  response = given;
  const path = { id: "x", chatId: "x", sharedChatId: "x" };
  const body = name.startsWith("get") ? undefined : {};
  return operations[name]({ path, body, throwOnError: true } as never).then(({ data }) => data);
};

/** As a newer server may respond: with other values for enums, invalid items in each list, and an unknown field. */
function fromTomorrow(value: unknown): unknown {
  // A list with the single item x becomes 7, x, null. Both additions are invalid in the lists
  // above, so reading has to drop them and keep x.
  if (Array.isArray(value)) return [7, ...value.map(fromTomorrow), null, {}].slice(0, -1);
  // The check for null is needed because its `typeof` is "object" too, and `Object.entries` throws
  // on it.
  if (typeof value !== "object" || value === null) return value;
  const fields = Object.entries(value).map(([name, field]) => [name, fromTomorrow(field)]);
  return { ...Object.fromEntries(fields), colour: "green" };
}

// The valid response comes after the failures, which also shows that a failed call leaves nothing
// behind that spoils the next.
test.each(operationNames)("%s fails on an invalid response, and succeeds with the next valid one", async (name) => {
  const good = GOOD_ANSWERS[name];
  const spoiled = Object.values(SPOILED);
  // Operations whose response may be empty skip these cases; the next test expects them to succeed
  // with the empty ones.
  if (!mayBeEmpty(name)) {
    spoiled.push(...Object.values(EMPTY), ...SPOILED_PAYLOADS.map((payload) => () => success(payload)));
  }
  for (const given of spoiled) {
    // `catch` turns the failure into a value. If the call succeeds instead, the value is its data,
    // and the check for an `Error` fails.
    const failure = await send(name, given).catch((error: unknown) => error);
    expect(failure).toBeInstanceOf(Error);
    // Users have to get a general text, not the parser's message about a field.
    expect(describeError(failure)).toMatch(/Something went wrong|Connection lost/);
  }
  // The exact comparison shows that reading loses no field of the good response.
  await expect(send(name, () => success(good))).resolves.toEqual({ data: good });
  // `toMatchObject` permits additional fields such as `colour`, but arrays must have the same
  // length, so an invalid item left in a list would fail here.
  await expect(send(name, () => success(fromTomorrow(good)))).resolves.toMatchObject({ data: good as object });
});

// These are the operations with null in `GOOD_ANSWERS`, and the upload, whose response matters
// only for a message's file.
test.each(operationNames.filter(mayBeEmpty))("%s is done without a word", async (name) => {
  for (const given of [...Object.values(EMPTY), () => success(null)]) {
    await expect(send(name, given)).resolves.toBeDefined();
  }
});

/** The response with another value in place of each list. */
const withLists = (value: unknown, response: unknown) =>
  Object.fromEntries(
    Object.entries(response ?? {}).map(([name, field]) => [name, Array.isArray(field) ? value : (field as unknown)]),
  );
/**
 * Looks only at the payload's own fields. A created project counts because of its `members`, while
 * an updated one is nested in `project` and doesn't.
 */
const hasList = (name: keyof typeof operations) => Object.values(GOOD_ANSWERS[name] ?? {}).some(Array.isArray);

test.each(operationNames.filter(hasList))("%s may send null for an empty list", async (name) => {
  // Makes two versions of the good response: null in place of every list is what the server sends,
  // and an empty list is what the app has to read.
  const [sent, read] = [null, []].map((empty) => withLists(empty, GOOD_ANSWERS[name]));
  await expect(send(name, () => success(sent))).resolves.toEqual({ data: read });
});

// A missing, null or empty `thread` gives the same empty record, so screens needn't tell them
// apart.
test.each([{}, { thread: null }, { thread: {} }])("a chat without messages is %p", async (payload) => {
  await expect(send("getV1UserHistoryChatId", () => success(payload))).resolves.toEqual({ data: { thread: {} } });
});

test("an invalid response is never cached", async () => {
  const client = new QueryClient({ defaultOptions: { queries: { retry: false, gcTime: Infinity } } });
  // A JSON object without `data`, as it might come with status 200.
  response = () => Response.json({});
  await expect(client.fetchInfiniteQuery(QOI.ChatHistory)).rejects.toThrow();
  // The failed query may stay in the cache with its error, but it must hold no data that a screen
  // could show.
  expect(client.getQueryData(QOI.ChatHistory.queryKey)).toBeUndefined();
  response = () => success({ history: [chat] });
  // The same key loads again at once, since there is no cached data to return.
  await expect(client.fetchInfiniteQuery(QOI.ChatHistory)).resolves.toMatchObject({
    pages: [{ data: { history: [chat] } }],
  });
});
