import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { act, render } from "@testing-library/react-native";
import { useIsFocused } from "expo-router";
import { useImperativeHandle } from "react";
import { useKeyboardHandler } from "react-native-keyboard-controller";

import { ChatProvider } from "@/chat/store/chat-provider";
import { insertMessages } from "@/chat/test-support";
import { createTree, ROOT_ID } from "@/chat/tree/message-tree";
import { openChat } from "@/chat/turn/open-chat";
import { PromptDialog } from "@/design/dialogs/prompt-dialog";

import { Conversation } from "./conversation";
import { MessageList } from "./list/message-list";

jest.mock("react-native-safe-area-context", () => ({
  ...jest.requireActual("react-native-safe-area-context"),
  useSafeAreaInsets: () => ({ top: 0, bottom: 0 }),
}));
jest.mock("expo-router", () => ({ useIsFocused: jest.fn(() => true) }));

jest.mock("./list/message-list", () => ({ MessageList: jest.fn() }));

beforeEach(() => jest.useFakeTimers());

function drawChat(hasDialog: boolean) {
  const scrollToEnd = jest.fn();
  jest.mocked(MessageList).mockImplementation(function List({ ref }) {
    useImperativeHandle(ref, () => ({ scrollToEnd, stay: jest.fn() }));
    return null as never;
  });
  const queryClient = new QueryClient({ defaultOptions: { queries: { gcTime: Infinity } } });
  const saved = insertMessages(createTree(), ROOT_ID, [{ id: "m", role: "user", status: "SUCCESS" }]);
  const chat = openChat({ newId: "chat", saved, queryClient, streamChat: jest.fn() });
  render(
    <QueryClientProvider client={queryClient}>
      <ChatProvider chat={chat}>
        <Conversation
          renderMessage={() => null}
          liveParts={{ get: () => [], subscribe: () => () => {} }}
          emptyState={null}
        />
        <PromptDialog
          visible={hasDialog}
          title="Feedback"
          confirmLabel="Submit"
          onConfirm={jest.fn()}
          onCancel={jest.fn()}
        />
      </ChatProvider>
    </QueryClientProvider>,
  );
  return { chat, scrollToEnd };
}

const openKeyboard = () =>
  act(async () => {
    const [keyboard] = jest.mocked(useKeyboardHandler).mock.lastCall!;
    keyboard.onStart?.({ height: 300, progress: 0, duration: 250, target: 1 } as never);
    await jest.advanceTimersByTimeAsync(100);
  });

test.each([
  { name: "of the composer shows the latest message", isOnTop: true, hasDialog: false, scrolls: 1 },
  { name: "of a dialog doesn't scroll", isOnTop: true, hasDialog: true, scrolls: 0 },
  { name: "of a screen on top doesn't scroll", isOnTop: false, hasDialog: false, scrolls: 0 },
])("the keyboard $name", async ({ isOnTop, hasDialog, scrolls }) => {
  jest.mocked(useIsFocused).mockReturnValue(isOnTop);
  const { scrollToEnd } = drawChat(hasDialog);
  await openKeyboard();
  expect(scrollToEnd).toHaveBeenCalledTimes(scrolls);
});

test("from the beginning of an answer that grows, the keyboard leads to its end and on with it", async () => {
  jest.mocked(useIsFocused).mockReturnValue(true);
  const { chat } = drawChat(false);
  const isFollowing = () => jest.mocked(MessageList).mock.lastCall![0].isFollowing;
  act(() => {
    const { saved, mergeSaved } = chat.chatStore.getState();
    const exchange = [
      { id: "p", role: "user", status: "SUCCESS" },
      { id: "a", role: "assistant", status: "STREAMING" },
    ] as const;
    mergeSaved(insertMessages(saved, "m", exchange));
  });
  expect(isFollowing()).toBe(false);
  await openKeyboard();
  expect(isFollowing()).toBe(true);
});
