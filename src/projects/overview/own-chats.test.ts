/*
 * Checks loadOwnChatIds against a served project with several pages of chats, and without a
 * connection. The first test runs it while the same list is being fetched, the second makes sure
 * that it fails instead of waiting.
 */
import { onlineManager, QueryClient } from "@tanstack/react-query";

import { QOI } from "@/api/paged-queries";
import { serveRequests, success } from "@/api/test-support";

import { loadOwnChatIds } from "./own-chats";

test("all own chats of a project are found, however many pages they fill, also while the list loads again", async () => {
  const chats = Array.from({ length: 45 }, (_, index) => ({
    id: `chat-${index}`,
    title: "",
    updatedAt: index,
    type: "OWNED",
  }));
  const { sent } = serveRequests({
    "POST /v2/projects/history/p": ({ body }) => {
      // Pages are cut from the 45 chats as the request asks, and hasMore turns false once offset +
      // limit reaches 45.
      const { offset, limit } = body as { offset: number; limit: number };
      return success({
        threads: chats.slice(offset, offset + limit),
        counts: { my_threads: 45, shared_threads: 0 },
        pagination: { hasMore: offset + limit < 45, offset, limit },
      });
    },
  });
  const client = new QueryClient({ defaultOptions: { queries: { gcTime: Infinity } } });
  // With a staleTime of 0 the second fetch goes to the server instead of being answered from the
  // cache.
  const list = { ...QOI.ProjectChats("p", "MY_THREADS"), staleTime: 0 };
  await client.fetchInfiniteQuery(list);
  // This load may be cancelled by the call under test, and its rejection must not fail the test.
  const onScreen = client.fetchInfiniteQuery(list).catch(() => undefined);
  // Forgets the requests sent so far, so the count below starts here.
  sent.length = 0;
  await expect(loadOwnChatIds(client, "p")).resolves.toEqual(chats.map(({ id }) => id));
  await onScreen;
  expect(sent.filter(({ signal }) => !signal?.aborted)).toHaveLength(3);
});

test("without a connection it fails at once", async () => {
  serveRequests({});
  onlineManager.setOnline(false);
  const failure = loadOwnChatIds(new QueryClient(), "p").catch(() => "failed");
  // A query that is paused offline would stay pending, so after 500 ms the timer wins with
  // "waits".
  const outcome = await Promise.race([failure, new Promise((resolve) => setTimeout(resolve, 500, "waits"))]);
  // The online state is shared, so it is restored before the expectation, which may throw.
  onlineManager.setOnline(true);
  expect(outcome).toBe("failed");
});
