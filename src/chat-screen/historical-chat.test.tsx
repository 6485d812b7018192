import { onlineManager, QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { Text } from "react-native";

import { QO } from "@/api/queries";
import { useDrawer } from "@/design/panels/drawer-state";
import { createChatStore } from "@/chat/store/chat-store";
import { storeUnsaved } from "@/chat/store/unsaved-exchanges";
import type { Exchange } from "@/chat/tree/conversation";
import { createTree } from "@/chat/tree/message-tree";
import { findOpenChat } from "@/chat/turn/open-chat";

import { HistoricalChat } from "./historical-chat";
import { ZephalChat } from "./zephal-chat";

jest.mock("./zephal-chat", () => ({ ZephalChat: jest.fn() }));
jest.mock("@/chat/turn/open-chat", () => ({ findOpenChat: jest.fn() }));

const FAILURE = "Unable to load this chat.";
const query = QO.ChatHistoryById("chat");
const { queryKey } = query;
const saved = { data: { thread: { p: { id: "p", role: "user" as const, content: "Hi", timestamp: 0 } } } };
const load = jest.fn();

beforeEach(() => {
  jest.useFakeTimers();
  jest
    .mocked(ZephalChat)
    .mockImplementation(({ saved }) => <Text>{saved ? "Chat with messages" : "Chat with what it had"}</Text>);
  jest.spyOn(QO, "ChatHistoryById").mockReturnValue({ ...query, queryFn: load });
  load.mockRejectedValue(new Error("Network request failed"));
});
afterEach(() => {
  onlineManager.setOnline(true);
  useDrawer.setState({ isOpen: false, isSettling: false });
});

const show = (client: QueryClient) =>
  render(
    <QueryClientProvider client={client}>
      <HistoricalChat id="chat" />
    </QueryClientProvider>,
  );

async function open({ isCached = false }) {
  const client = new QueryClient();
  if (isCached) client.setQueryData(queryKey, saved);
  show(client);
  await act(() => Promise.all([client.refetchQueries({ queryKey }), jest.advanceTimersByTimeAsync(10)]));
}

test.each([
  { name: "that was never loaded gives way to the failure", shown: FAILURE },
  { name: "that waits for a connection says so", isOffline: true, shown: FAILURE },
  { name: "that is on screen stays", isCached: true, shown: "Chat with messages" },
  { name: "that is still in memory stays", isInMemory: true, shown: "Chat with what it had" },
])("when its messages can't be loaded, a chat $name", async ({ isCached, isInMemory, isOffline, shown }) => {
  const chat = { chatStore: createChatStore({ chatId: "chat", saved: createTree() }) };
  jest.mocked(findOpenChat).mockReturnValueOnce(isInMemory ? (chat as never) : undefined);
  onlineManager.setOnline(!isOffline);
  await open({ isCached });
  expect(screen.getByText(shown)).toBeOnTheScreen();
});

test("a chat that failed to load can be loaded again", async () => {
  await open({});
  load.mockResolvedValue(saved);
  fireEvent.press(screen.getByRole("button", { name: "Try again" }));
  await act(() => jest.advanceTimersByTimeAsync(10));
  expect(screen.getByText("Chat with messages")).toBeOnTheScreen();
});

test.each([
  { name: "an answer that was cut off is loaded again", isCut: true },
  { name: "whole answers stays as it was loaded", isCut: false },
])("a chat with $name", async ({ isCut }) => {
  storeUnsaved("chat", { local: isCut ? [{} as Exchange] : [], withdrawn: ["replaced"] });
  load.mockClear().mockResolvedValue(saved);
  const client = new QueryClient();
  client.setQueryData(queryKey, saved);
  show(client);
  await act(() => jest.advanceTimersByTimeAsync(10));
  expect(load).toHaveBeenCalledTimes(isCut ? 1 : 0);
});

test.each([
  { name: "once the drawer has come to rest", wait: () => useDrawer.getState().settle() },
  { name: "after a second at most", wait: () => jest.advanceTimersByTime(1000) },
])("a long chat is built $name", async ({ wait }) => {
  useDrawer.setState({ isSettling: true });
  await open({ isCached: true });
  expect(screen.getByText("Chat with what it had")).toBeOnTheScreen();
  act(wait);
  expect(screen.getByText("Chat with messages")).toBeOnTheScreen();
});
