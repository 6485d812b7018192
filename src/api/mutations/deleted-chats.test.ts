import { MutationObserver, QueryClient } from "@tanstack/react-query";

import { resetAccountStores } from "@/utils/stores";

import { trackPrompt } from "../chats/unanswered-prompts";
import { QOI } from "../paged-queries";
import { QO } from "../queries";
import { refusal, serveRequests, success } from "../test-support";
import { chatMutations } from "./chat-mutations";
import { beginDeletion, markDeleted, watchForDeletedChats } from "./deleted-chats";

const settle = () => new Promise((resolve) => setTimeout(resolve));

let client: QueryClient;
beforeEach(() => {
  client = new QueryClient({ defaultOptions: { queries: { retry: false } } });
  watchForDeletedChats(client);
});
afterEach(() => {
  client.clear();
  resetAccountStores();
});

/** A prompt with its answer. */
const exchange = (id: string, timestamp: number) => ({
  [id]: { id, role: "user", timestamp },
  [`answer to ${id}`]: { id: `answer to ${id}`, role: "assistant", timestamp: timestamp + 1 },
});
const SEEN = exchange("seen", 1);
const LATE = exchange("late", 2);
const FROM_ELSEWHERE = exchange("from elsewhere", 3);

/** A server with two chats, of which "gone" is to be deleted. */
function serve(thread: object, deletion = () => success(null)) {
  const item = (id: string, updatedAt: number) => ({ id, title: id, updatedAt });
  const other = item("other", 1);
  const state = { thread, stored: [item("gone", 1), other] };
  const { sent } = serveRequests({
    "POST /v1/user/history": () => success({ history: state.stored }),
    "GET /v1/user/folders/get-pinned-chats": () => success({ pinnedChatHistory: state.stored }),
    "POST /v1/user/folders/list-folder-tree": () => success({ tree: [{ id: "f", name: "Work", chats: state.stored }] }),
    "POST /v1/user/folders/delete-folder-tree": () => success({ tree: [] }),
    "GET /v1/user/history/gone": () => success({ thread: state.thread }),
    "DELETE /v1/user/history/gone": () => {
      const response = deletion();
      if (response.ok) state.stored = [other];
      return response;
    },
  });
  return { state, deletions: () => sent.filter(({ method }) => method === "DELETE").length };
}

const shown = async () => {
  await Promise.all([
    client.infiniteQuery({ ...QOI.ChatHistory, staleTime: 0 }),
    client.query({ ...QO.PinnedChats, staleTime: 0 }),
    client.query({ ...QO.ChatFolders, staleTime: 0 }),
  ]);
  await settle();
  return [
    client.getQueryData(QOI.ChatHistory.queryKey)?.pages.flatMap(({ data }) => data.history),
    client.getQueryData(QO.PinnedChats.queryKey)?.data.pinnedChatHistory,
    client.getQueryData(QO.ChatFolders.queryKey)?.data.tree?.flatMap(({ chats = [] }) => chats),
  ].map((chats) => chats?.map(({ id }) => id).join());
};
const NOWHERE = ["other", "other", "other"];
const EVERYWHERE = ["gone,other", "gone,other", "gone,other"];

test.each([
  { name: "because a prompt arrived late, shows in no list, and is deleted again", thread: LATE, ends: NOWHERE },
  { name: "after its folder was deleted, is deleted again, too", thread: LATE, isInFolder: true, ends: NOWHERE },
  { name: "because another device has continued it, is left alone", thread: FROM_ELSEWHERE, ends: EVERYWHERE },
  { name: "for both reasons is left alone", thread: { ...LATE, ...FROM_ELSEWHERE }, ends: EVERYWHERE },
])("a deleted chat that the server has again $name", async ({ thread, isInFolder, ends }) => {
  const { deletions } = serve(thread);
  trackPrompt("late", "gone");
  const folder = { id: "f", chats: [{ id: "gone" }, { id: "other" }] as never };
  if (isInFolder) await new MutationObserver(client, chatMutations.FolderDelete).mutate(folder);
  else markDeleted(client, ["gone"]);
  await shown();
  expect(await shown()).toEqual(ends);
  expect(deletions()).toBe(ends === NOWHERE ? 1 : 0);
});

test.each([
  { name: "is sent with the next loaded list", ends: NOWHERE },
  { name: "is sent, though a prompt has arrived since", added: LATE, ends: NOWHERE },
  { name: "is dropped if another device has continued the chat", added: FROM_ELSEWHERE, ends: EVERYWHERE, sent: 0 },
  { name: "stays pending if its request fails", deletion: () => refusal(500), ends: NOWHERE, sent: 2 },
  { name: "brings the chat back if it is no longer allowed", deletion: () => refusal(403), ends: EVERYWHERE },
])("a deletion interrupted by the end of the app $name", async ({ added, deletion, ends, sent = 1 }) => {
  const { state, deletions } = serve(SEEN, deletion);
  await shown();
  client.setQueryData(QO.ChatHistoryById("gone").queryKey, { data: { thread: {} } });
  trackPrompt("late", "gone");
  beginDeletion(client, ["gone"]);
  expect(await shown()).toEqual(NOWHERE);
  expect(deletions()).toBe(0);
  state.thread = { ...SEEN, ...added };
  // Forgets what is under way, as the end of the app does.
  resetAccountStores({ keepsUnsent: true });
  await shown();
  expect(await shown()).toEqual(ends);
  expect(deletions()).toBe(sent);
  const isDeleted = sent === 1 && ends === NOWHERE;
  expect(client.getQueryData(QO.ChatHistoryById("gone").queryKey) === undefined).toBe(isDeleted);
});
