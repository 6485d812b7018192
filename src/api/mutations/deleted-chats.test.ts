import { QueryClient } from "@tanstack/react-query";

import { resetAccountStores } from "@/utils/stores";

import { QOI } from "../paged-queries";
import { QO } from "../queries";
import { refusal, serveRequests, success } from "../test-support";
import { beginDeletion, markDeleted, watchForDeletedChats } from "./deleted-chats";

const settle = () => new Promise((resolve) => setTimeout(resolve));
const item = (id: string) => ({ id, title: id, updatedAt: 1 });

let client: QueryClient;
beforeEach(() => {
  client = new QueryClient({ defaultOptions: { queries: { retry: false } } });
  watchForDeletedChats(client);
});
afterEach(() => {
  client.clear();
  resetAccountStores();
});

/** A server that has the chats "late" and "other". */
function serve(deletion = () => success(null)) {
  let stored = [item("late"), item("other")];
  return serveRequests({
    "POST /v1/user/history": () => success({ history: stored }),
    "GET /v1/user/folders/get-pinned-chats": () => success({ pinnedChatHistory: stored }),
    "POST /v1/user/folders/list-folder-tree": () => success({ tree: [{ id: "f", name: "Work", chats: stored }] }),
    "DELETE /v1/user/history/late": () => {
      const response = deletion();
      if (response.ok) stored = [item("other")];
      return response;
    },
  });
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
const EVERYWHERE = ["late,other", "late,other", "late,other"];

test("a deleted chat that the server stores afterwards shows in no list, and is deleted again", async () => {
  const { sent } = serve();
  markDeleted(["late"]);
  expect(await shown()).toEqual(NOWHERE);
  expect(sent.filter(({ method }) => method === "DELETE")).toHaveLength(1);
});

test.each([
  { name: "is sent with the next loaded list", deletion: () => success(null), ends: NOWHERE },
  { name: "stays pending if its request fails", deletion: () => refusal(500), ends: NOWHERE },
  { name: "brings the chat back if it is no longer allowed", deletion: () => refusal(403), ends: EVERYWHERE },
])("a deletion interrupted by the end of the app $name", async ({ deletion, ends }) => {
  const { sent } = serve(deletion);
  beginDeletion(["late"]);
  await shown();
  expect(sent.filter(({ method }) => method === "DELETE")).toHaveLength(0);
  // Forgets what is under way, as the end of the app does.
  resetAccountStores({ keepsUnsent: true });
  await shown();
  expect(await shown()).toEqual(ends);
});
