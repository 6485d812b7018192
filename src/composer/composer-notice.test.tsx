/*
 * Checks that the usage notice is announced once for each new wording, even when the composer is
 * mounted again, by writing the usage straight into the query cache.
 */
import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { render, screen } from "@testing-library/react-native";

import { QO } from "@/api/queries";
import { announce } from "@/platform/interaction/announce";

import { ComposerUsageNotice } from "./composer-notice";

jest.mock("@/platform/interaction/announce", () => ({ announce: jest.fn() }));

test("a usage notice is read out when it appears or changes, but not again in each chat", async () => {
  // Keeps the written status fresh and in the cache while no composer is mounted between the two
  // chats.
  const queryClient = new QueryClient({ defaultOptions: { queries: { staleTime: Infinity, gcTime: Infinity } } });
  const setUsage = (usage: number) =>
    queryClient.setQueryData(QO.UserStatus.queryKey, {
      data: { userPlan: "FREE", features: { zephal: { limit: 200, usage } } },
    } as never);
  const openChat = () =>
    render(
      <QueryClientProvider client={queryClient}>
        <ComposerUsageNotice />
      </QueryClientProvider>,
    );
  setUsage(192);
  openChat().unmount();
  openChat();
  setUsage(193);
  await screen.findByText("7 left today");
  // 200 - 192 leaves 8 and 200 - 193 leaves 7. The second chat shows "8 left today" again without
  // a second announcement.
  expect(jest.mocked(announce).mock.calls).toEqual([["8 left today"], ["7 left today"]]);
});
