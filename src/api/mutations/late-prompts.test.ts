import { QueryClient } from "@tanstack/react-query";

import { resetAccountStores } from "@/utils/stores";

import { trackPrompt } from "../chats/unanswered-prompts";
import { QO } from "../queries";
import { refusal, serveRequests, success } from "../test-support";
import { markDeleted } from "./define-chat-change";
import { deleteAfterLatePrompts } from "./late-prompts";

const settle = () => new Promise((resolve) => setTimeout(resolve, 10));

afterEach(() => resetAccountStores());

test.each([
  { name: "is deleted again", prompts: ["late"], isLeft: false, deletions: 1 },
  { name: "is left alone if another device has continued it", prompts: ["late", "other"], isLeft: true, deletions: 0 },
  { name: "shows again if the server refuses that", prompts: ["late"], status: 500, isLeft: true, deletions: 1 },
])("a deleted chat whose prompt arrives late $name", async ({ prompts, status, isLeft, deletions }) => {
  const chat = { id: "chat", title: "Chat", updatedAt: 1 };
  let stored: (typeof chat)[] = [];
  const { sent } = serveRequests({
    "GET /v1/user/folders/get-pinned-chats": () => success({ pinnedChatHistory: stored }),
    "GET /v1/user/history/chat": () =>
      success({ thread: Object.fromEntries(prompts.map((id) => [id, { id, role: "user", timestamp: 1 }])) }),
    "DELETE /v1/user/history/chat": () => {
      if (status) return refusal(status);
      stored = [];
      return success(null);
    },
  });
  const client = new QueryClient({ defaultOptions: { queries: { retry: false } } });
  // From before the deletion, as after a restart.
  client.setQueryData(QO.PinnedChats.queryKey, { data: { pinnedChatHistory: [chat] } });
  const stop = deleteAfterLatePrompts(client);
  trackPrompt("late", "chat");
  markDeleted(client, "chat");
  for (let load = 0; load < 3; load++) {
    await client.query({ ...QO.PinnedChats, staleTime: 0 });
    await settle();
    if (load === 0) stored = [chat];
  }
  expect(client.getQueryData(QO.PinnedChats.queryKey)?.data.pinnedChatHistory).toEqual(isLeft ? stored : []);
  expect(sent.filter(({ method }) => method === "DELETE")).toHaveLength(deletions);
  stop();
  client.clear();
});
