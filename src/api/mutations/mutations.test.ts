import {
  InfiniteQueryObserver,
  MutationObserver,
  onlineManager,
  QueryClient,
  QueryObserver,
  type QueryKey,
} from "@tanstack/react-query";

import { resetAccountStores } from "@/utils/stores";

import { refreshLists } from "../cached-lists";
import { pendingChanges, withChanges } from "../chat-changes";
import { trimChatHistory } from "../chat-history";
import { describeError, ServiceError, TimeoutError } from "../errors";
import { QOI } from "../paged-queries";
import { QO } from "../queries";
import { refusal, serveRequests, success, type SentRequest } from "../test-support";
import { currentSettings } from "../user-settings";
import { MO, withCallbacks } from ".";
import { folderMoveBody } from "./chat-mutations";
import { defineMutation, defineDeletion } from "./define-mutation";

const item = (id: string, title = id) => ({ id, title, updatedAt: 1 });
const FOLDER = { id: "f", name: "Work", chats: [item("a")] };
const PINNED = "GET /v1/user/folders/get-pinned-chats";
const RENAME = "POST /v1/user/folders/update-folder-tree";
const FOLDERS = "POST /v1/user/folders/list-folder-tree";

let client: QueryClient;
let stops: (() => void)[];
beforeEach(() => {
  stops = [];
  client = new QueryClient({ defaultOptions: { queries: { retry: false, staleTime: Infinity } } });
});
afterEach(() => {
  stops.forEach((stop) => stop());
  client.clear();
  resetAccountStores();
  jest.restoreAllMocks();
});

const run = <Result, Variables, Snapshot>(
  mutation: Parameters<typeof withCallbacks<Result, Variables, Snapshot>>[0],
  variables: Variables,
) => new MutationObserver(client, mutation).mutate(variables);

/** Keeps an entry on screen. */
function watch(options: { queryKey: QueryKey }) {
  stops.push(new QueryObserver(client, options as never).subscribe(() => {}));
}

function fillLists(history: ReturnType<typeof item>[][], pinned: ReturnType<typeof item>[]) {
  client.setQueryData(QOI.ChatHistory.queryKey, {
    pages: history.map((chats) => ({ data: { history: chats } })),
    pageParams: history.map((_, index) => index + 1),
  });
  client.setQueryData(QO.PinnedChats.queryKey, { data: { pinnedChatHistory: pinned } });
}

/** What screens show of a cached list. */
function shownOf<Key extends QueryKey>(queryKey: Key) {
  const list = client.getQueryData(queryKey);
  return list && (withChanges(list as object, pendingChanges(client)) as typeof list);
}

const titles = () => ({
  history: shownOf(QOI.ChatHistory.queryKey)?.pages.flatMap(({ data }) => data.history.map(({ title }) => title)),
  pinned: shownOf(QO.PinnedChats.queryKey)?.data.pinnedChatHistory.map(({ title }) => title),
});

/** A response that waits for the test. */
function held() {
  let respond = (_response: Response) => {};
  const response = new Promise<Response>((resolve) => (respond = resolve));
  return { wait: () => response, respond };
}
const settle = () => new Promise((resolve) => setTimeout(resolve));

const OFFLINE = new TypeError("Network request failed");
const refused = (status: number) => new ServiceError("No.", status);

test.each([
  { name: "whose response is lost", failure: OFFLINE, isMade: true, ends: "made" },
  { name: "whose response takes too long", failure: new TimeoutError(), isMade: true, ends: "made" },
  { name: "whose response is invalid", failure: new ServiceError("Odd."), isMade: true, ends: "made" },
  { name: "that another device has made before", failure: refused(404), isMade: true, ends: "made" },
  { name: "that never arrived", failure: OFFLINE, isMade: false, ends: OFFLINE },
  { name: "whose result can't be looked up", failure: OFFLINE, isMade: undefined, ends: OFFLINE },
  { name: "that is refused", failure: refused(500), isMade: true, ends: refused(500) },
])("a change $name", async ({ failure, isMade, ends }) => {
  const change = defineMutation<string, void>(() => Promise.reject(failure), {
    find: async () => {
      if (isMade === undefined) throw new TimeoutError();
      return isMade && "made";
    },
  });
  expect(await run(change, undefined).catch((error: unknown) => error)).toEqual(ends);
});

test("a folder whose creation couldn't be confirmed isn't created twice", async () => {
  let tree: { id: string; name: string }[] = [];
  let isOnline = false;
  const { sent } = serveRequests({
    "POST /v1/user/folders/create-folder": ({ body }) => {
      const { folderId, name } = body as { folderId: string; name: string };
      tree = [{ id: folderId, name }];
      throw OFFLINE;
    },
    [FOLDERS]: () => {
      if (!isOnline) throw OFFLINE;
      return success({ tree });
    },
  });
  await expect(run(MO.FolderCreate, { name: "Work" })).rejects.toEqual(OFFLINE);
  isOnline = true;
  expect((await run(MO.FolderCreate, { name: "Work" })).id).toBe(tree[0]?.id);
  expect(sent.filter(({ path }) => path.endsWith("create-folder"))).toHaveLength(1);
});

test("a folder isn't created twice if the first attempt never arrived and the second couldn't be confirmed", async () => {
  const tree: { id: string; name: string }[] = [];
  const arrives = [false, true];
  const lookups = [false, true, false, true];
  serveRequests({
    "POST /v1/user/folders/create-folder": ({ body }) => {
      const { folderId, name } = body as { folderId: string; name: string };
      if (arrives.shift() !== false) tree.push({ id: folderId, name });
      throw OFFLINE;
    },
    [FOLDERS]: () => {
      if (lookups.shift() === false) throw OFFLINE;
      return success({ tree });
    },
  });
  await expect(run(MO.FolderCreate, { name: "Work" })).rejects.toEqual(OFFLINE);
  await expect(run(MO.FolderCreate, { name: "Work" })).rejects.toEqual(OFFLINE);
  expect((await run(MO.FolderCreate, { name: "Work" })).id).toBe(tree[0]?.id);
  expect(tree).toHaveLength(1);
});

test.each([
  { name: "that was made is found beneath a newer chat", isMade: true, copies: 1 },
  { name: "that never arrived is made now, though there is a newer chat", isMade: false, copies: 2 },
])("a copy of a chat $name", async ({ isMade, copies }) => {
  const chat = (id: string, lastMessageContent: string) => ({ ...item(id), type: "OWNED", lastMessageContent });
  const own = [chat("old", "Tides")];
  let isOnline = true;
  const { sent } = serveRequests({
    "POST /v2/projects/history/p": ({ body }) => {
      if (!isOnline) throw OFFLINE;
      const { tab } = body as { tab: string };
      return success({
        threads: tab === "MY_THREADS" ? own : [chat("source", "Tides")],
        counts: { my_threads: 1, shared_threads: 1 },
        pagination: { hasMore: false, offset: 0, limit: 20 },
      });
    },
    "POST /v1/projects/chat/fork": () => {
      if (isMade || isOnline) own.unshift(chat("copy", "Tides"));
      if (!isOnline) throw OFFLINE;
      return success({ forkedChatId: "copy" });
    },
  });
  const copyChat = () => run(MO.ProjectChatFork, { body: { chatId: "source" }, projectId: "p" });
  await client.prefetchInfiniteQuery(QOI.ProjectChats("p", "MY_THREADS"));
  isOnline = false;
  await expect(copyChat()).rejects.toEqual(OFFLINE);
  isOnline = true;
  own.unshift(chat("new", "Hello"));
  expect(await copyChat()).toEqual({ forkedChatId: "copy" });
  expect(sent.filter(({ path }) => path.endsWith("fork"))).toHaveLength(copies);
});

test.each([
  {
    name: "created",
    make: () => run(MO.ProjectCreate, { name: "Trip ", description: "To the sea" }),
    made: { id: "made" },
  },
  {
    name: "copied",
    make: () => run(MO.ProjectFork, { body: { newName: "Trip", projectId: "source" } }),
    made: { newProjectId: "made" },
  },
])("a project that was $name though the response was lost isn't taken for another of its name", async (change) => {
  const project = { id: "made", name: "Trip", description: "To the sea", userRole: "OWNER" };
  let projects: (typeof project)[] = [];
  const loseResponse = () => {
    projects = [
      { ...project, id: "of others", userRole: "EDITOR" },
      { ...project, id: "other", description: "" },
      project,
    ];
    throw OFFLINE;
  };
  serveRequests({
    "GET /v2/projects": () => success({ projects }),
    "GET /v2/projects/source": () => success({ project: { ...project, id: "source", name: "Sea" }, memory: null }),
    "POST /v1/projects/create": loseResponse,
    "POST /v1/projects/fork": loseResponse,
  });
  await client.prefetchInfiniteQuery(QOI.Projects());
  expect(await change.make()).toMatchObject(change.made);
});

test.each([
  { name: "with a role in the project", userRole: "VIEWER", ends: { id: "p" } },
  { name: "but can only see it because it is published", userRole: undefined, ends: refused(404) },
])("a user whose invitation is gone $name", async ({ userRole, ends }) => {
  serveRequests({
    "POST /v1/projects/invitations/accept": () => refusal(404, undefined, "No."),
    "GET /v1/projects/invitations/list": () => success({ invitations: [] }),
    "GET /v2/projects/p": () => success({ project: { id: "p", userRole }, memory: null }),
  });
  const joining = run(MO.ProjectInvitationAccept, { body: { invitationId: "i", projectId: "p" } });
  expect(await joining.catch((error: unknown) => error)).toMatchObject(ends);
});

test("somebody invited can be changed and removed, though a new account has given them another id", async () => {
  let members = [{ id: "uid", email: "eve@zephal.test", role: "VIEWER" }];
  const isEve = ({ body }: SentRequest) => (body as { userId: string }).userId === "uid";
  serveRequests({
    "GET /v1/projects/members/list": () => success({ members }),
    "POST /v1/projects/members/update": (request) => {
      if (!isEve(request)) return refusal(404);
      members = [{ ...members[0]!, role: "EDITOR" }];
      return success(null);
    },
    "POST /v1/projects/members/remove": (request) => {
      if (!isEve(request)) return refusal(404);
      members = [];
      return success(null);
    },
  });
  const [email, userId, projectId] = ["eve@zephal.test", "eve@zephal.test", "p"];
  await run(MO.ProjectMemberRole, { body: { projectId, userId, role: "EDITOR" }, email });
  expect(members[0]?.role).toBe("EDITOR");
  await run(MO.ProjectMemberRemove, { body: { projectId, userId }, email });
  expect(members).toEqual([]);

  // Whoever has lost the project meanwhile removes nobody, and learns of it.
  serveRequests({
    "POST /v1/projects/members/remove": () => refusal(404),
    "GET /v1/projects/members/list": () => refusal(404),
  });
  await expect(run(MO.ProjectMemberRemove, { body: { projectId, userId }, email })).rejects.toMatchObject({
    status: 404,
  });
});

test.each([
  { name: "of what is gone", responses: [refused(404)], ends: undefined },
  { name: "whose response is lost", responses: [OFFLINE, refused(404)], ends: undefined },
  { name: "that never arrived", responses: [OFFLINE, null], ends: undefined },
  { name: "without a connection", responses: [OFFLINE, OFFLINE], ends: OFFLINE },
  { name: "that a gateway gives up", responses: [refused(504), null], ends: undefined },
  { name: "that is refused", responses: [refused(403)], ends: refused(403) },
])("a deletion $name", async ({ responses, ends }) => {
  const send = jest.fn();
  for (const response of responses)
    send.mockImplementationOnce(() => (response ? Promise.reject(response) : Promise.resolve()));
  expect(await run(defineDeletion(send), undefined).catch((error: unknown) => error)).toEqual(ends);
  expect(send).toHaveBeenCalledTimes(responses.length);
});

test("a file that is already gone doesn't stop the deletion of the others", async () => {
  let stored = ["a", "c"];
  serveRequests({
    "DELETE /v2/user/attachments/delete/multiple": () => refusal(404),
    "DELETE /v2/user/attachments/delete/single": ({ body }) => {
      const { id } = body as { id: string };
      if (!stored.includes(id)) return refusal(404);
      stored = stored.filter((other) => other !== id);
      return success(null);
    },
  });
  await run(MO.VaultAttachmentsDelete, ["a", "b", "c"]);
  expect(stored).toEqual([]);
});

test("a chat that another device has deleted before is deleted all the same", async () => {
  fillLists([[item("a"), item("b")]], [item("a")]);
  serveRequests({ "DELETE /v1/user/history/a": () => refusal(404) });
  await run(MO.ChatDelete, { path: { chatId: "a" } });
  expect(titles()).toEqual({ history: ["b"], pinned: [] });
});

test("a deleted chat leaves every list at once and is not asked for again", async () => {
  fillLists(
    [
      [item("a"), item("b")],
      [item("a"), item("c")],
    ],
    [item("a")],
  );
  client.setQueryData(QO.ChatHistoryById("a").queryKey, { data: { thread: {} } });
  const deletion = held();
  const { sent } = serveRequests({ "DELETE /v1/user/history/a": deletion.wait });
  const done = run(MO.ChatDelete, { path: { chatId: "a" } });
  await settle();
  expect(titles()).toEqual({ history: ["b", "c"], pinned: [] });

  deletion.respond(success(null));
  await done;
  expect(titles()).toEqual({ history: ["b", "c"], pinned: [] });
  expect(client.getQueryData(QO.ChatHistoryById("a").queryKey)).toBeUndefined();
  expect(sent).toHaveLength(1);
});

test("a deleted chat isn't shown as pinned by an earlier request whose response comes later", async () => {
  fillLists([[item("a"), item("b")]], []);
  const pinning = held();
  serveRequests({
    "POST /v1/user/folders/pin-chat": pinning.wait,
    "DELETE /v1/user/history/a": () => success(null),
  });
  const changes = [run(MO.ChatPin, { chat: item("a") }), run(MO.ChatDelete, { path: { chatId: "a" } })];
  await settle();
  expect(titles()).toEqual({ history: ["b"], pinned: [] });
  pinning.respond(success(null));
  await Promise.all(changes);
  expect(titles()).toEqual({ history: ["b"], pinned: [] });
});

test.each([
  { name: "of the first page", deleted: [0, 1, 2] },
  { name: "of the last loaded page, all", deleted: Array.from({ length: 15 }, (_, index) => 30 + index) },
  { name: "more than a page holds", deleted: Array.from({ length: 20 }, (_, index) => index) },
  { name: "while the next page is on its way", deleted: [3], pagesBefore: 1 },
  { name: "while further pages come", deleted: [3], pagesBefore: 2, isSlow: true },
])("deleting chats in a long history skips no others: $name", async ({ deleted, pagesBefore = 0, isSlow }) => {
  let stored = Array.from({ length: 70 }, (_, index) => item(`chat-${index}`));
  let scrolled = Promise.resolve();
  const removal = (id: string) => async () => {
    if (isSlow) await scrolled;
    stored = stored.filter((chat) => chat.id !== id);
    return success(null);
  };
  serveRequests({
    "POST /v1/user/history": ({ body }) => {
      const { limit, page } = body as { limit: number; page: number };
      return success({ history: stored.slice((page - 1) * limit, page * limit) });
    },
    ...Object.fromEntries(stored.map(({ id }) => [`DELETE /v1/user/history/${id}`, removal(id)])),
  });
  const history = new InfiniteQueryObserver(client, QOI.ChatHistory);
  stops.push(history.subscribe(() => {}));
  for (let page = 0; page < 3; page++) await history.fetchNextPage();
  const scroll = async () => {
    if (isSlow) await settle();
    for (let page = 0; page < pagesBefore; page++) await history.fetchNextPage();
  };
  scrolled = scroll();
  for (const index of deleted) await run(MO.ChatDelete, { path: { chatId: `chat-${index}` } });
  await scrolled;
  await settle();
  while (history.getCurrentResult().hasNextPage) await history.fetchNextPage();
  const shown = history.getCurrentResult().data?.pages.flatMap((page) => page.history.map(({ id }) => id));
  expect(shown).toEqual(stored.map(({ id }) => id));
});

test.each([
  { name: "that ends before it", isSlow: false },
  { name: "that ends after it", isSlow: true },
])("a chat that is renamed or deleted stays so after a refresh of a long history $name", async ({ isSlow }) => {
  let stored = Array.from({ length: 70 }, (_, index) => item(`chat-${index}`));
  const [page, renaming, deletion] = [held(), held(), held()];
  let waitForPage: (() => Promise<unknown>) | undefined;
  serveRequests({
    "POST /v1/user/history": async ({ body }) => {
      const { limit, page: number } = body as { limit: number; page: number };
      const response = success({ history: stored.slice((number - 1) * limit, number * limit) });
      await waitForPage?.();
      return response;
    },
    [RENAME]: renaming.wait,
    "DELETE /v1/user/history/chat-2": deletion.wait,
  });
  const history = new InfiniteQueryObserver(client, QOI.ChatHistory);
  stops.push(history.subscribe(() => {}));
  for (let number = 0; number < 3; number++) await history.fetchNextPage();

  const changes = [
    run(MO.ChatRename, { chatId: "chat-1", title: "New" }),
    run(MO.ChatDelete, { path: { chatId: "chat-2" } }),
  ];
  if (isSlow) waitForPage = page.wait;
  refreshLists(client, QOI.ChatHistory.queryKey);
  await settle();
  expect(titles().history?.slice(0, 3)).toEqual(["chat-0", "New", "chat-3"]);
  waitForPage = undefined;
  stored = stored
    .filter(({ id }) => id !== "chat-2")
    .map((chat) => (chat.id === "chat-1" ? item(chat.id, "New") : chat));
  renaming.respond(success({ tree: [] }));
  deletion.respond(success(null));
  await Promise.all(changes);
  page.respond(success(null));
  await settle();
  while (history.getCurrentResult().hasNextPage) await history.fetchNextPage();
  const shown = history.getCurrentResult().data?.pages.flatMap((loaded) => loaded.history.map(({ title }) => title));
  expect(shown).toEqual(stored.map(({ title }) => title));
});

test("an older open chat keeps its title, also a changed one, when the history drops its later pages", async () => {
  fillLists([[item("a")], [item("b", "Tides"), item("c")]], []);
  watch(QO.ChatTitle("b"));
  serveRequests({
    "POST /v1/user/history": () => success({ history: [item("a")] }),
    [RENAME]: () => success({ tree: [] }),
  });
  trimChatHistory(client);
  await settle();
  const titleOf = (id: string) => client.getQueryData(QO.ChatTitle(id).queryKey);
  expect([titles().history, titleOf("b"), titleOf("c")]).toEqual([["a"], "Tides", undefined]);
  await run(MO.ChatRename, { chatId: "b", title: "Spring tides" });
  expect(titleOf("b")).toBe("Spring tides");
});

test.each([
  { name: "with its folder", remove: () => run(MO.FolderDelete, FOLDER) },
  {
    name: "in its project",
    remove: () => run(MO.ProjectChatDelete, { path: { chatId: "a" }, query: { projectId: "p" } }),
  },
  {
    name: "among others",
    remove: () => run(MO.ProjectChatsDelete, { body: { chatIds: ["b", "a"], projectId: "p" } }),
  },
])("a chat deleted $name leaves no messages on the device", async ({ remove }) => {
  client.setQueryData(QO.ChatHistoryById("a").queryKey, { data: { thread: {} } });
  client.setQueryData(QO.ChatHistoryById("other").queryKey, { data: { thread: {} } });
  serveRequests({
    [FOLDERS]: () => success({ tree: [FOLDER] }),
    "POST /v1/user/folders/delete-folder-tree": () => success({ tree: [] }),
    "DELETE /v1/projects/chat/a": () => success(null),
    "POST /v1/projects/delete-chats-in-bulk": () => success(null),
  });
  await remove();
  expect(client.getQueryData(QO.ChatHistoryById("a").queryKey)).toBeUndefined();
  expect(client.getQueryData(QO.ChatHistoryById("other").queryKey)).toBeDefined();
});

test.each([
  { name: "takes the chats in it", now: ["a", "b"], deleted: ["a", "b"], left: ["c"] },
  { name: "leaves alone what was taken out on another device", now: ["a"], deleted: ["a"], left: ["b", "c"] },
  { name: "that another device has deleted leaves its former chats alone", deleted: [], left: ["b", "c"] },
  { name: "waits until the user has seen a chat that was added", now: ["b", "c"], left: ["a", "b", "c"] },
])("deleting a folder $name", async ({ now, deleted, left }) => {
  const treeWith = (ids?: string[]) =>
    success({ tree: ids ? [{ id: "f", name: "Work", chats: ids.map((id) => item(id)) }] : [] });
  const history = held();
  let tree = treeWith(["a", "b"]);
  const { sent } = serveRequests({
    [FOLDERS]: () => tree.clone(),
    "POST /v1/user/folders/delete-folder-tree": () => (tree = treeWith()).clone(),
    "POST /v1/user/history": async () => (await history.wait()).clone(),
    [PINNED]: () => success({ pinnedChatHistory: [] }),
  });
  await client.prefetchQuery(QO.ChatFolders);
  watch(QO.ChatFolders);
  fillLists([[item("a"), item("b"), item("c")]], []);
  stops.push(new InfiniteQueryObserver(client, QOI.ChatHistory).subscribe(() => {}));
  const [folder] = client.getQueryData(QO.ChatFolders.queryKey)!.data.tree!;
  tree = treeWith(now);
  if (!now) history.respond(success({ history: left.map((id) => item(id)) }));
  const result = await run(MO.FolderDelete, folder!).catch(describeError);
  const chats = shownOf(QO.ChatFolders.queryKey)?.data.tree?.flatMap(({ chats = [] }) => chats);
  await settle();
  expect({ history: titles().history, folders: chats?.map(({ id }) => id) }).toEqual({
    history: left,
    folders: deleted ? [] : now,
  });
  expect(result).toEqual(deleted ?? "It holds more chats now. Take a look at them first.");
  history.respond(success({ history: left.map((id) => item(id)) }));
  await settle();
  expect(sent.filter(({ method, path }) => method === "DELETE" || /delete/.test(path))).toHaveLength(
    deleted?.length ? 1 : 0,
  );
});

test("a chat that is no longer shared leaves the list of shared ones, however far down it is", async () => {
  const chats = Array.from({ length: 70 }, (_, index) => ({ ...item(`chat-${index}`), type: "SHARED" }));
  serveRequests({
    "POST /v2/projects/history/p": ({ body }) => {
      const { limit, offset } = body as { limit: number; offset: number };
      const pagination = { limit, offset, hasMore: true };
      return success({
        threads: chats.slice(offset, offset + limit),
        counts: { my_threads: 0, shared_threads: 70 },
        pagination,
      });
    },
    "POST /v1/projects/chat/unshare": () => success(null),
  });
  const shared = new InfiniteQueryObserver(client, QOI.ProjectChats("p", "SHARED_THREADS"));
  stops.push(shared.subscribe(() => {}));
  for (let page = 0; page < 3; page++) await shared.fetchNextPage();
  await run(MO.ProjectChatUnshare, { body: { chatId: "chat-45", projectId: "p" } });
  await settle();
  const shown = shared.getCurrentResult().data?.threads.map(({ id }) => id);
  expect(shown).toContain("chat-44");
  expect(shown).not.toContain("chat-45");
});

test("a search repeated after a change finds no deleted chat and no old title", async () => {
  const { queryKey } = QO.ChatSearch("tides");
  serveRequests({
    "DELETE /v1/user/history/a": () => success(null),
    [RENAME]: () => success({ tree: [] }),
    [FOLDERS]: () => success({ tree: [FOLDER] }),
    "POST /v1/user/folders/delete-folder-tree": () => success({ tree: [] }),
  });
  for (const change of [
    () => run(MO.ChatDelete, { path: { chatId: "a" } }),
    () => run(MO.ChatRename, { chatId: "a", title: "New" }),
    () => run(MO.FolderDelete, FOLDER),
  ]) {
    client.setQueryData(queryKey, { data: { history: [item("a")] } });
    await change();
    expect(client.getQueryState(queryKey)?.isInvalidated).toBe(true);
  }
});

test("a refused change is taken back, then the lists are loaded again", async () => {
  fillLists([[item("a"), item("b")]], [item("a")]);
  watch(QO.PinnedChats);
  const { sent } = serveRequests({
    "DELETE /v1/user/history/a": () => refusal(500),
    [PINNED]: () => success({ pinnedChatHistory: [item("a"), item("new")] }),
  });
  await expect(run(MO.ChatDelete, { path: { chatId: "a" } })).rejects.toMatchObject({ status: 500 });
  expect(titles()).toEqual({ history: ["a", "b"], pinned: ["a"] });
  await settle();
  expect(titles().pinned).toEqual(["a", "new"]);
  expect(sent.map(({ method }) => method)).toEqual(["DELETE", "GET"]);
});

test("a list requested before a deletion doesn't bring the chat back", async () => {
  fillLists([[item("a")]], [item("a"), item("b")]);
  watch(QO.PinnedChats);
  const old = held();
  const responses = [old.wait, () => success({ pinnedChatHistory: [item("b")] })];
  serveRequests({ "DELETE /v1/user/history/a": () => success(null), [PINNED]: () => responses.shift()!() });
  void client.refetchQueries({ queryKey: QO.PinnedChats.queryKey });
  await settle();
  await run(MO.ChatDelete, { path: { chatId: "a" } });
  old.respond(success({ pinnedChatHistory: [item("a"), item("b")] }));
  await settle();
  expect(titles()).toEqual({ history: [], pinned: ["b"] });
});

test("two deletions show and are sent at once; a refused one brings back only its own chat", async () => {
  fillLists([[item("a"), item("b"), item("c")]], []);
  watch(QO.ChatFolders);
  const [first, second] = [held(), held()];
  const { sent } = serveRequests({
    "DELETE /v1/user/history/a": first.wait,
    "DELETE /v1/user/history/b": second.wait,
    [FOLDERS]: () => success({ tree: [] }),
  });
  const deleteBoth = ["a", "b"].map((chatId) => run(MO.ChatDelete, { path: { chatId } }).catch(() => {}));
  await settle();
  expect(titles().history).toEqual(["c"]);
  expect(sent.filter(({ method }) => method === "DELETE")).toHaveLength(2);

  first.respond(refusal(500));
  await deleteBoth[0];
  expect(titles().history).toEqual(["a", "c"]);
  second.respond(success(null));
  await deleteBoth[1];
  expect(titles().history).toEqual(["a", "c"]);
});

test.each([
  { name: "both refused", responses: [500, 500], titles: ["a", "b", "c"] },
  { name: "both refused, the second first", responses: [500, 500], isReversed: true, titles: ["a", "b", "c"] },
  {
    name: "the first refused after the second was accepted",
    responses: [500, 200],
    isReversed: true,
    titles: ["a", "c"],
  },
  { name: "the second refused", responses: [200, 500], titles: ["b", "c"] },
])("overlapping changes: $name", async ({ responses, isReversed, titles: expected }) => {
  fillLists([[item("a"), item("b"), item("c")]], [item("a"), item("b"), item("c")]);
  const unpinnings = ["a", "b"].map((chatId) => ({ chatId, ...held() }));
  const wait = ({ body }: SentRequest) => unpinnings.find(({ chatId }) => isAbout(body, chatId))!.wait();
  const isAbout = (body: unknown, chatId: string) => (body as { chatId: string }).chatId === chatId;
  serveRequests({ "POST /v1/user/folders/unpin-chat": wait });
  const ends = unpinnings.map(({ chatId }) => run(MO.ChatUnpin, { chat: item(chatId) }).catch(() => {}));
  await settle();
  expect(titles().pinned).toEqual(["c"]);
  for (const index of isReversed ? [1, 0] : [0, 1]) {
    unpinnings[index]!.respond(responses[index] === 200 ? success(null) : refusal(500));
    await ends[index];
  }
  expect(titles().pinned).toEqual(expected);
});

test.each([
  { name: "in the order of the taps", order: [0, 1, 2] },
  { name: "but the second last", order: [0, 2, 1] },
  { name: "but the second last, whose response is lost", order: [2, 0, 1], lost: 1 },
  { name: "but the second is lost on its way", order: [0, 2, 1], lost: 1, isMade: false },
  { name: "but the third first, whose response is lost", order: [2, 0, 1], lost: 2 },
])(
  "of several changes of the same the last one wins, if the requests arrive $name",
  async ({ order, lost, isMade }) => {
    fillLists([[item("a"), item("b")]], []);
    let isPinned = false;
    const first = [held(), held(), held()];
    const requests = [...first];
    const set = (pinned: boolean) => async () => {
      const request = requests.shift();
      await request?.wait();
      const isLost = request !== undefined && request === first[lost ?? -1];
      if (!isLost || isMade !== false) isPinned = pinned;
      if (isLost) throw OFFLINE;
      return success(null);
    };
    serveRequests({
      "POST /v1/user/folders/pin-chat": set(true),
      "POST /v1/user/folders/unpin-chat": set(false),
      [PINNED]: () => success({ pinnedChatHistory: isPinned ? [item("a")] : [] }),
    });
    watch(QO.PinnedChats);
    const taps = [MO.ChatPin, MO.ChatUnpin, MO.ChatPin].map((change) => run(change, { chat: item("a") }));
    await settle();
    expect(titles().pinned).toEqual(["a"]);
    for (const index of order) {
      first[index]!.respond(success(null));
      await settle();
      expect(titles().pinned).toEqual(["a"]);
    }
    await Promise.all(taps);
    expect([isPinned, titles().pinned]).toEqual([true, ["a"]]);
  },
);

test("a change that is sent again, because its response was lost, doesn't undo a later one", async () => {
  let title = "";
  const list = QOI.ProjectChats("p", "MY_THREADS").queryKey;
  client.setQueryData(list, { pages: [{ data: { threads: [item("a")] } }], pageParams: [0] } as never);
  const responses = [() => Promise.reject(OFFLINE)];
  serveRequests({
    "POST /v1/projects/chat/rename": ({ body }) => {
      title = (body as { newTitle: string }).newTitle;
      return responses.shift()?.() ?? success(null);
    },
  });
  const renamings = ["First", "Second"].map((newTitle) =>
    run(MO.ProjectChatRename, { body: { chatId: "a", newTitle } }),
  );
  await Promise.all(renamings);
  expect([title, client.getQueryData(list)?.pages[0]?.data.threads[0]?.title]).toEqual(["Second", "Second"]);
});

test("a chat that is moved there and back is at once where it was moved last, and stays there", async () => {
  const folders = (chat?: string) => ["A", "B"].map((id) => ({ id, name: id, chats: id === chat ? [item("a")] : [] }));
  let inFolder: string | undefined;
  const slow = held();
  const waits = [slow.wait];
  serveRequests({
    [RENAME]: async ({ body }) => {
      await waits.shift()?.();
      const { folderId, moveToFolderId } = body as { folderId?: string; moveToFolderId?: string };
      inFolder = moveToFolderId ?? folderId;
      return success({ tree: folders(inFolder) });
    },
  });
  fillLists([[item("a")]], []);
  client.setQueryData(QO.ChatFolders.queryKey, { data: { tree: folders() } });
  const shown = () => shownOf(QO.ChatFolders.queryKey)?.data.tree?.find(({ chats }) => chats?.length)?.id;
  const moves = ["A", "B", "A"].map((to) => run(MO.FolderMove, { chat: item("a"), to }));
  await settle();
  expect(shown()).toBe("A");
  slow.respond(success(null));
  await Promise.all(moves);
  expect([inFolder, shown()]).toEqual(["A", "A"]);
});

test("a new title stays when an earlier pin ends after it", async () => {
  fillLists([[item("a", "Old")]], []);
  const pin = held();
  serveRequests({ "POST /v1/user/folders/pin-chat": pin.wait, [RENAME]: () => success({ tree: [] }) });
  const pinning = run(MO.ChatPin, { chat: item("a", "Old") });
  await run(MO.ChatRename, { chatId: "a", title: "New" });
  expect(titles().pinned).toEqual(["New"]);
  pin.respond(success(null));
  await pinning;
  expect(titles().pinned).toEqual(["New"]);
});

test("of two quick pins neither vanishes while the list is loaded again", async () => {
  fillLists([[item("a"), item("b")]], []);
  watch(QO.PinnedChats);
  const seen = new Set<string>();
  const stop = client.getQueryCache().subscribe(() => setTimeout(() => seen.add(String(titles().pinned))));
  const second = held();
  const responses = [() => success(null), second.wait];
  serveRequests({
    "POST /v1/user/folders/pin-chat": () => responses.shift()!(),
    [PINNED]: () => success({ pinnedChatHistory: responses.length === 0 ? [item("a")] : [] }),
  });
  const pins = ["a", "b"].map((chatId) => run(MO.ChatPin, { chat: item(chatId) }));
  await pins[0];
  await settle();
  expect(seen).toEqual(new Set(["b,a"]));
  second.respond(success(null));
  await pins[1];
  stop();
});

test("a refusal after the user has signed out leaves the next user's lists alone", async () => {
  fillLists([[item("secret")]], []);
  const deletion = held();
  serveRequests({ "DELETE /v1/user/history/secret": deletion.wait });
  const done = run(MO.ChatDelete, { path: { chatId: "secret" } });
  await settle();
  client.clear();
  fillLists([[item("mine")]], []);
  deletion.respond(refusal(500));
  await expect(done).rejects.toBeDefined();
  expect(titles().history).toEqual(["mine"]);
});

test("a new title shows in every list", async () => {
  fillLists([[item("a", "Old"), item("b")]], [item("a", "Old")]);
  client.setQueryData(QO.ChatFolders.queryKey, { data: { tree: [{ ...FOLDER, chats: [item("a", "Old")] }] } });
  const { sent } = serveRequests({ [RENAME]: () => success({ tree: [] }) });
  await run(MO.ChatRename, { chatId: "a", title: "New" });
  expect(titles()).toEqual({ history: ["New", "b"], pinned: ["New"] });
  expect(client.getQueryData(QO.ChatFolders.queryKey)?.data.tree?.[0]?.chats).toEqual([item("a", "New")]);
  expect(sent[0]?.body).toEqual({ action: "rename-chat", itemIds: ["a"], type: "chats", updatedName: "New" });
});

test("changes of folders are sent one at a time, and the deletion of a chat doesn't wait for them", async () => {
  const first = held();
  const responses = [first.wait, () => success({ tree: [] })];
  const { sent } = serveRequests({
    [RENAME]: () => responses.shift()!(),
    "DELETE /v1/user/history/b": () => success(null),
  });
  const changes = [
    run(MO.FolderMove, { chat: item("a"), to: "f" }),
    run(MO.FolderRename, { folderId: "g", name: "New" }),
  ];
  await settle();
  await run(MO.ChatDelete, { path: { chatId: "b" } });
  expect(sent.map(({ method }) => method)).toEqual(["POST", "DELETE"]);
  first.respond(success({ tree: [] }));
  await Promise.all(changes);
  expect(sent).toHaveLength(3);
});

test("a chat that is just being deleted doesn't keep its folder from being deleted", async () => {
  const deletion = held();
  let tree = [FOLDER];
  serveRequests({
    "DELETE /v1/user/history/a": async () => {
      const response = await deletion.wait();
      tree = [{ ...FOLDER, chats: [] }];
      return response;
    },
    [FOLDERS]: () => success({ tree }),
    "POST /v1/user/folders/delete-folder-tree": () => success({ tree: [] }),
  });
  const deletions = [run(MO.ChatDelete, { path: { chatId: "a" } }), run(MO.FolderDelete, { id: "f", chats: [] })];
  await settle();
  deletion.respond(success(null));
  await expect(Promise.all(deletions)).resolves.toHaveLength(2);
});

test("a chat on its way into a new folder shows there, and isn't deleted with its old folder", async () => {
  let tree = [FOLDER];
  const { sent } = serveRequests({
    [FOLDERS]: () => success({ tree }),
    "POST /v1/user/folders/create-folder": () => success({ tree }),
    [RENAME]: () => {
      tree = [{ ...FOLDER, chats: [] }];
      return success({ tree });
    },
    "POST /v1/user/folders/delete-folder-tree": () => success({ tree: [] }),
  });
  await client.prefetchQuery(QO.ChatFolders);
  const creation = run(MO.FolderCreate, { name: "New", chat: item("a") });
  const [created, old] = shownOf(QO.ChatFolders.queryKey)!.data.tree!;
  expect([created, old]).toMatchObject([
    { name: "New", chats: [{ id: "a" }] },
    { name: "Work", chats: [] },
  ]);
  await Promise.all([creation, run(MO.FolderDelete, old!)]);
  expect(sent.at(-1)?.path).toBe("/v1/user/folders/delete-folder-tree");
  expect(shownOf(QO.ChatFolders.queryKey)?.data.tree).toMatchObject([{ name: "New", chats: [{ id: "a" }] }]);
});

test("a user without folders can change chats, and sees the first folder at once", async () => {
  serveRequests({
    [FOLDERS]: () => success({ tree: null }),
    "POST /v1/user/folders/pin-chat": () => success(null),
    "POST /v1/user/folders/create-folder": () => success({ tree: null }),
  });
  await client.prefetchQuery(QO.ChatFolders);
  await run(MO.ChatPin, { chat: item("a") });
  const { id } = await run(MO.FolderCreate, { name: "Work" });
  expect(shownOf(QO.ChatFolders.queryKey)?.data.tree).toMatchObject([{ id, name: "Work" }]);
});

test("folders requested before a change don't undo it", async () => {
  const treeWith = (name: string) => success({ tree: [{ id: "f", name, chats: [] }] });
  const old = held();
  const responses = [() => treeWith("Old"), old.wait];
  serveRequests({ [FOLDERS]: () => responses.shift()!(), [RENAME]: () => treeWith("New") });
  await client.prefetchQuery(QO.ChatFolders);
  void client.refetchQueries({ queryKey: QO.ChatFolders.queryKey });
  await settle();
  await run(MO.FolderRename, { folderId: "f", name: "New" });
  old.respond(treeWith("Old"));
  await settle();
  expect(client.getQueryData(QO.ChatFolders.queryKey)?.data.tree).toMatchObject([{ name: "New" }]);
});

test.each([
  { name: "a loaded chat goes to the top", mutation: "ChatPin", chatId: "b", pinned: ["b", "a"] },
  { name: "so does one of no loaded list", mutation: "ChatPin", chatId: "far", pinned: ["far", "a"] },
  { name: "a pinned one stays", mutation: "ChatPin", chatId: "a", pinned: ["a"] },
  { name: "an unpinned one goes", mutation: "ChatUnpin", chatId: "a", pinned: [] },
] as const)("pins: $name", async ({ mutation, chatId, pinned }) => {
  fillLists([[item("a"), item("b")]], [item("a")]);
  const { sent } = serveRequests({
    "POST /v1/user/folders/pin-chat": () => success(null),
    "POST /v1/user/folders/unpin-chat": () => success(null),
  });
  await run(MO[mutation], { chat: item(chatId) });
  expect(titles()).toEqual({ history: ["a", "b"], pinned });
  expect(sent).toHaveLength(1);
});

test.each([
  { from: "f", to: undefined, body: { action: "remove-from-folder", folderId: "f" } },
  { from: undefined, to: undefined, body: { action: "remove-from-folder", folderId: "" } },
  { from: undefined, to: "t", body: { action: "add-to-folder", folderId: "t" } },
  { from: "f", to: "t", body: { action: "move-to-folder", moveFromFolderId: "f", moveToFolderId: "t" } },
])("moves a chat from $from to $to", ({ from, to, body }) =>
  expect(folderMoveBody({ chatId: "c", from, to })).toEqual({ ...body, itemIds: ["c"], type: "chats" }),
);

test("settings show at once, one change after the other, and a refused one is taken back", async () => {
  let stored: Record<string, unknown> = { webAccess: { isEnabled: true }, aiModel: "luna" };
  const change = ({ body }: SentRequest) => {
    if ((body as { aiLanguage?: string }).aiLanguage) return refusal(500);
    stored = { ...stored, ...(body as object) };
    return success(stored);
  };
  const { sent } = serveRequests({ "GET /v2/user/settings": () => success(stored), "POST /v2/user/settings": change });
  await client.prefetchQuery(QO.UserSettings);
  watch(QO.UserSettings);
  const shown = () => currentSettings(client);

  const language = run(MO.UserSettingsUpdate, { body: { aiLanguage: "CZECH" } }).catch(() => {});
  const model = run(MO.UserSettingsUpdate, { body: { aiModel: "opus" } });
  await Promise.resolve();
  await settle();
  await language;
  expect(shown()).toEqual({ webAccess: { isEnabled: true }, aiModel: "opus" });
  await model;
  expect(shown()).toEqual(stored);
  expect(sent.map(({ method }) => method)).toEqual(["GET", "POST", "GET", "POST", "GET"]);
});

test("of several files one may fail, and the project then shows what is left", async () => {
  watch(QO.ProjectById("p"));
  const project = { id: "p", name: "Trip" };
  const last = held();
  const responses = [() => refusal(500), last.wait];
  const { sent } = serveRequests({
    "GET /v2/projects/p": () => success({ project }),
    "DELETE /v2/user/attachments/delete/single": () => responses.shift()!(),
  });
  const deletion = run(MO.ProjectAttachmentsDelete, { ids: ["a", "b"], projectId: "p" }).catch(describeError);
  await settle();
  sent.length = 0;
  last.respond(success(null));
  expect(await deletion).toBe("Something went wrong. Please try again.");
  await settle();
  expect(sent.map(({ method }) => method)).toEqual(["GET"]);
});

test("a screen's callback runs after the lists have been loaded again", async () => {
  const steps: string[] = [];
  serveRequests({
    "GET /v1/projects/invitations/list": () => {
      steps.push("loaded");
      return success({ invitations: [] });
    },
  });
  watch(QO.ProjectInvitations);
  await settle();
  const change = defineMutation(async () => {}, { invalidates: () => [QO.ProjectInvitations.queryKey] });
  await run(withCallbacks(change, { onSuccess: () => void steps.push("screen") }), undefined);
  expect(steps).toEqual(["loaded", "loaded", "screen"]);
});

test.each([
  { outcome: "succeeds", response: success(null) },
  { outcome: "fails", response: refusal(500) },
])("no callback is called for a change that $outcome after the sign-out", async ({ response }) => {
  const chat = held();
  serveRequests({ "DELETE /v1/user/history/a": chat.wait });
  const hear = jest.fn();
  const deletion = withCallbacks(MO.ChatDelete, { onSuccess: hear, onError: hear, onSettled: hear });
  run(deletion, { path: { chatId: "a" } }).then(hear, hear);
  await settle();
  resetAccountStores();
  chat.respond(response);
  await settle();
  expect(hear).not.toHaveBeenCalled();
});

test("without a connection a change fails at once instead of waiting for one", async () => {
  fillLists([[item("a")]], []);
  serveRequests({ "DELETE /v1/user/history/a": () => Promise.reject(new TypeError("Failed to fetch")) });
  onlineManager.setOnline(false);
  const failure = await run(MO.ChatDelete, { path: { chatId: "a" } }).catch((error: unknown) => error);
  onlineManager.setOnline(true);
  expect(describeError(failure)).toBe("Connection lost. Check your internet and try again.");
  expect(titles().history).toEqual(["a"]);
});
