/*
 * Renders the sheet around a real chat, with canned answers to its requests and fake timers, and
 * checks which chats it offers, when it searches and what a pick changes. `open` writes a prompt
 * that ends with "@", so the sheet is open from the first render, and lets the first requests
 * settle. The tests then type with `search` and move the clock with `pass`, since nothing delayed
 * happens without it.
 */
import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { makeMutable } from "react-native-reanimated";

import { refusal, serveRequests, success } from "@/api/test-support";
import { ChatProvider } from "@/chat/store/chat-provider";
import { openChat } from "@/chat/turn/open-chat";
import { type ConversationContext, ConversationProvider } from "@/conversation/conversation-context";

import { ChatRefSheet } from "./chat-ref-sheet";

jest.mock("react-native-safe-area-context", () => ({
  ...jest.requireActual("react-native-safe-area-context"),
  useSafeAreaInsets: () => ({ top: 0, bottom: 0 }),
}));
jest.mock("expo-router", () => ({ useIsFocused: () => true }));

/**
 * Just the two measures that the sheet reads. They are shared values because the sheet calls
 * `get()` on the lift in an animated style.
 */
const measures: Partial<ConversationContext> = { keyboardLift: makeMutable(0), coveredHeight: makeMutable(68) };
const RECENT = [
  { id: "rome", title: "Trip to Rome", updatedAt: 2 },
  { id: "none", title: "", updatedAt: 1 },
];

/**
 * The async form lets promises settle between timers, so an answer reaches the screen within the
 * same step.
 */
const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
const titles = () => screen.queryAllByRole("button", { name: /^Reference/ }).map((row) => row.props.accessibilityLabel);
const search = (text: string) => fireEvent.changeText(screen.getByLabelText("Search chats"), text);

async function open(projectId?: string) {
  const { sent } = serveRequests({
    "POST /v1/user/history": () => success({ history: RECENT }),
    "POST /v1/user/history/search": ({ body }) =>
      (body as { searchQuery: string }).searchQuery === "Oslo"
        ? success({ history: [{ id: "oslo", title: "Winter in Oslo", updatedAt: 0 }] })
        : refusal(429),
  });
  // Without this, the refused search would be tried again and its error would show up later than
  // the test looks for it.
  const client = new QueryClient({ defaultOptions: { queries: { retry: false } } });
  const chat = openChat({ newId: "chat", projectId, queryClient: client, streamChat: jest.fn() });
  chat.chatStore.getState().setInput("Like in @");
  render(
    <QueryClientProvider client={client}>
      <ChatProvider chat={chat}>
        <ConversationProvider value={measures as ConversationContext}>
          <ChatRefSheet />
        </ConversationProvider>
      </ChatProvider>
    </QueryClientProvider>,
  );
  await pass(500);
  return { chat, searches: () => sent.filter(({ path }) => path.endsWith("search")) };
}

beforeEach(() => jest.useFakeTimers());

test("offers recent chats, searches all from two characters on, and stages the chosen one", async () => {
  const { chat, searches } = await open();
  expect(titles()).toEqual(["Reference Trip to Rome", "Reference Conversation with Zephal"]);
  search("r");
  // The chat without a title drops out, although the words shown in its place contain an "r".
  expect(titles()).toEqual(["Reference Trip to Rome"]);

  search("Osl");
  await pass(200);
  // A change starts the wait anew: 200 ms later nothing is sent, though "Osl" was typed 400 ms
  // ago. The blanks have to be cut off before the request, because only exactly "Oslo" is answered
  // with a chat.
  search(" Oslo ");
  await pass(200);
  expect(searches()).toHaveLength(0);
  await pass(200);
  await pass(50);
  expect(searches()).toHaveLength(1);

  fireEvent.press(screen.getByRole("button", { name: "Reference Winter in Oslo" }));
  expect(chat.staged.getState().chatRef).toEqual({ id: "oslo", label: "Winter in Oslo" });
  // Only the "@" goes; the blank before it stays.
  expect(chat.chatStore.getState().input).toBe("Like in ");
});

test("says why a search failed", async () => {
  await open();
  search("Bergen");
  await pass(300);
  await pass(50);
  screen.getByText("Too many requests right now. Wait a moment and try again.");
});

test("offers nothing in a project", async () => {
  await open("project");
  expect(screen.queryByText("Reference a chat")).toBeNull();
});
