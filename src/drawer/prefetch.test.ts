import { QueryClient } from "@tanstack/react-query";

import { QOI } from "@/api/paged-queries";
import { QO } from "@/api/queries";
import { serveRequests, success } from "@/api/test-support";

import { prefetchFromDrawer } from "./prefetch";

const chats = (ids: string) => [...ids].map((id) => ({ id, title: id, updatedAt: 0 }));
const LISTS = ["/v2/projects", "/v1/projects/invitations/list", "/v1/user/vault/list"];

test.each([
  {
    name: "the first eight chats, pinned ones first and none twice",
    pinned: "abc",
    history: "bdefghijk",
    warmed: "abcdefgh",
  },
  { name: "no chat when no list is there", warmed: "" },
])("opening the drawer loads $name", async ({ pinned, history, warmed }) => {
  const { sent } = serveRequests({
    "GET /v2/projects": () => success({ projects: [] }),
    "GET /v1/projects/invitations/list": () => success({ invitations: [] }),
    "POST /v1/user/vault/list": () => success({ attachments: [], total: 0 }),
    ...Object.fromEntries([...warmed].map((id) => [`GET /v1/user/history/${id}`, () => success({ thread: {} })])),
  });
  const client = new QueryClient({ defaultOptions: { queries: { gcTime: Infinity } } });
  if (pinned) client.setQueryData(QO.PinnedChats.queryKey, { data: { pinnedChatHistory: chats(pinned) } });
  if (history) {
    client.setQueryData(QOI.ChatHistory.queryKey, { pages: [{ data: { history: chats(history) } }], pageParams: [1] });
  }

  prefetchFromDrawer(client);
  while (client.isFetching() > 0) await new Promise((resolve) => setTimeout(resolve, 1));
  const paths = sent.map(({ path }) => path.split("?")[0] ?? "");
  expect(paths).toEqual(expect.arrayContaining(LISTS));
  expect(paths.filter((path) => !LISTS.includes(path))).toEqual([...warmed].map((id) => `/v1/user/history/${id}`));
});
