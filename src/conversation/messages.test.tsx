/*
 * Renders answers and prompts over a chat that holds one message, then checks what is on screen
 * and which calls leave the views. `chatWith` builds the chat and draws a view inside its
 * providers; the tests then press, type or change the store and look at the screen or the mocks.
 * Answers are drawn as a single row from the message in the store, so a test states just the
 * fields that differ from a finished message. Prompts share a reference tag that readers should
 * never see as text.
 */
import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import type { ReactElement, ReactNode } from "react";

import { insertMessages, splitInlineTags, type NewMessage } from "@/chat/test-support";
import type { MessagePart } from "@/chat/parts/message-part";
import { ChatProvider } from "@/chat/store/chat-provider";
import { openChat } from "@/chat/turn/open-chat";
import { createTree, ROOT_ID, type ThreadMessage } from "@/chat/tree/message-tree";
import { announce } from "@/platform/interaction/announce";
import { copyText } from "@/platform/links/clipboard";

import { AssistantMessage } from "./assistant-message";
import { MessageMenu } from "./message-menu";
import { UserMessage } from "./user-message";

// Jest lifts these two calls above the imports, so the views already get the mocks when they load.
jest.mock("@/platform/interaction/announce", () => ({ announce: jest.fn() }));
jest.mock("@/platform/links/clipboard", () => ({ copyText: jest.fn() }));

/**
 * Stands before "Hello" in the prompts. The tests find, copy and edit plain "Hello", while the
 * edit that is sent has to carry the tag again.
 */
const REF = '<chat-ref data-id="c1" data-label="Trip"></chat-ref>';

/**
 * The given fields are spread last and so win over the id "m" and the status "SUCCESS"; only the
 * role has to be stated. Each call makes its own client, tree and mocks, so no state passes from
 * one test to the next through them.
 */
function chatWith(message: Partial<NewMessage> & Pick<NewMessage, "role">) {
  // Without an end to wait for when the tests are over.
  const queryClient = new QueryClient({ defaultOptions: { queries: { gcTime: Infinity } } });
  const saved = insertMessages(createTree(), ROOT_ID, [{ id: "m", status: "SUCCESS", ...message }]);
  const session = openChat({ newId: "chat", saved, queryClient, streamChat: jest.fn() });
  const [regenerate, edit] = [jest.fn(), jest.fn()];
  // Presses go through the context to the mocked `regenerate` and `edit`, which replace those of
  // the session below, so no turn begins.
  const store = session.chatStore;
  // Reads the store at each call, so it gives the message as it is now and not as it was when the
  // chat was made.
  const shown = () => store.getState().messages[0]!;
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={queryClient}>
      <ChatProvider chat={{ ...session, regenerate, edit }}>{children}</ChatProvider>
    </QueryClientProvider>
  );
  const draw = (view: ReactElement) => render(view, { wrapper });
  /** Has another answer be under way, or ends it. */
  const setGenerating = (isGenerating: boolean) => {
    // The other answer borrows the fields of the first message but has its own id and is
    // "LOADING". It comes second, so `shown` still returns the message under test.
    const answer: ThreadMessage = { ...shown(), id: "next", role: "assistant", status: "LOADING" };
    store.setState({ messages: isGenerating ? [shown(), answer] : [shown()] });
  };
  return { store, shown, draw, regenerate, edit, setGenerating };
}

const text = (content: string): MessagePart[] => [{ type: "text", text: content }];
/**
 * The tag is never closed, like a craft whose stream was cut off early. The same parts serve for a
 * craft that is being written and one that was stopped; the status alone decides which label is
 * expected.
 */
const HALF_A_PAGE = splitInlineTags('<craftcontent type="text/html" title="Tides"><!doctype');

describe("an answer", () => {
  // The columns are the name, the fields that differ from a finished answer, the texts that must
  // be visible and those that must not. Of the finished answers without a word, the one with
  // `usage` says that it could not answer; with an empty `error`, or with neither, there is just
  // the button.
  test.each<[string, Partial<NewMessage>, string[], string[]]>([
    ["that waits for its first word", { status: "LOADING" }, ["Zephal", "Thinking…"], []],
    ["that ended without a word", { usage: { totals: {}, tools: {} } }, ["Zephal could not answer.", "Try again"], []],
    ["that was stopped before its first word", { error: {} }, ["Try again"], ["Zephal could not answer."]],
    ["that another device has stopped then", {}, ["Try again"], ["Zephal could not answer."]],
    [
      "that failed half-way",
      { status: "ERROR", error: { message: "Gone." }, parts: text("Half") },
      ["Half", "Gone.", "Try again"],
      ["Thinking…"],
    ],
    ["that writes a craft", { status: "STREAMING", parts: HALF_A_PAGE }, ["Generating craft…"], ["Web page"]],
    ["that was stopped in bold text", { parts: text("1. **Leave the") }, ["Leave the"], []],
    ["that was stopped in a craft", { parts: HALF_A_PAGE }, ["Tides", "Web page"], ["Generating craft…"]],
  ])("%s", (_name, message, visible, absent) => {
    const { shown, draw } = chatWith({ role: "assistant", ...message });
    draw(<AssistantMessage message={shown()} parts={shown().parts} index={0} rowCount={1} />);
    visible.forEach((expected) => expect(screen.getByText(expected)).toBeOnTheScreen());
    // `queryByText` returns null for a missing text, where `getByText` would throw before the
    // check.
    absent.forEach((expected) => expect(screen.queryByText(expected)).toBeNull());
  });

  test("grows older while it is on screen", () => {
    // Has to come before the message is made, so that its time and the view's clock both follow
    // the fake one. Five minutes later, 300,000 ms, the label must have changed without a new
    // render from the test.
    jest.useFakeTimers();
    const { shown, draw } = chatWith({ role: "assistant", parts: text("Hello") });
    draw(<AssistantMessage message={shown()} parts={shown().parts} index={0} rowCount={1} />);
    expect(screen.getByText("just now")).toBeOnTheScreen();
    act(() => jest.advanceTimersByTime(5 * 60_000));
    expect(screen.getByText("5m ago")).toBeOnTheScreen();
  });

  test("is announced when it fails, but not when its chat is opened again", () => {
    const { shown, draw } = chatWith({ role: "assistant" });
    const row = (fields: Partial<ThreadMessage>) => (
      <AssistantMessage message={{ ...shown(), ...fields }} parts={[]} index={0} rowCount={1} />
    );
    const failed = row({ status: "ERROR", error: { message: "Gone." } });
    // Mounting an answer that has already failed is what happens when a chat is opened again. It
    // is unmounted so that the next one starts as a new view and not as an update of this one.
    const { unmount } = draw(failed);
    unmount();
    expect(announce).not.toHaveBeenCalled();

    // Here the same view sees the status change from "LOADING" to "ERROR", and that change is what
    // gets announced, once.
    const { rerender } = draw(row({ status: "LOADING" }));
    rerender(failed);
    expect(announce).toHaveBeenCalledTimes(1);
    expect(announce).toHaveBeenCalledWith("Gone.");
  });

  test("that failed can be asked for again, once no other is under way", () => {
    const failed = { role: "assistant", status: "ERROR", error: { message: "Gone." } } as const;
    const { regenerate, shown, draw, setGenerating } = chatWith(failed);
    setGenerating(true);
    draw(<AssistantMessage message={shown()} parts={[]} index={0} rowCount={1} />);
    // The button is there even while another answer is under way, so the press itself must come to
    // nothing.
    fireEvent.press(screen.getByRole("button", { name: "Try again" }));
    expect(regenerate).not.toHaveBeenCalled();

    act(() => setGenerating(false));
    fireEvent.press(screen.getByRole("button", { name: "Try again" }));
    expect(regenerate).toHaveBeenCalledWith(shown());
  });
});

describe("a prompt", () => {
  const prompt = { role: "user" as const, parts: text(`${REF} Hello`) };
  // The handler receives this object in place of a native event, so the position and `persist`
  // have to be supplied here.
  const hold = () =>
    fireEvent(screen.getByText("Hello"), "longPress", { nativeEvent: { pageX: 10, pageY: 20 }, persist: () => {} });

  beforeEach(() => {
    jest.useFakeTimers();
  });

  test("is copied without its references", () => {
    const { shown, draw } = chatWith(prompt);
    draw(
      <>
        <UserMessage message={shown()} text={`${REF} Hello`} />
        <MessageMenu />
      </>,
    );
    hold();
    fireEvent.press(screen.getByRole("button", { name: "Copy" }));
    // Runs what the press left waiting before the clipboard is checked. Timers started meanwhile
    // are not run, so a repeating one can't keep the test going.
    act(() => jest.runOnlyPendingTimers());
    expect(copyText).toHaveBeenCalledWith("Hello");
  });

  test("can't be edited while an answer is under way", () => {
    const { shown, draw, setGenerating } = chatWith(prompt);
    setGenerating(true);
    draw(
      <>
        <UserMessage message={shown()} text="Hello" />
        <MessageMenu />
      </>,
    );
    hold();
    // Finding "Copy" proves that the menu is open; otherwise the missing "Edit" would prove
    // nothing.
    expect(screen.getByRole("button", { name: "Copy" })).toBeOnTheScreen();
    expect(screen.queryByRole("button", { name: "Edit" })).toBeNull();
  });

  test("keeps its references when it is edited, and what was changed when its row leaves the screen", () => {
    const file = (id: string) => ({ id, fileName: `${id}.pdf`, type: "FILE" as const });
    const attachments = [file("one"), file("two")];
    const { store, shown, draw, edit, setGenerating } = chatWith({ ...prompt, attachments });
    store.getState().setEditing({ messageId: "m" });
    // The row keeps the original text and attachments in its props. When it is drawn a second
    // time, the changes can therefore only come from what was kept outside the view.
    const row = <UserMessage message={shown()} text={`${REF} Hello`} />;
    const { unmount } = draw(row);
    fireEvent.changeText(screen.getByDisplayValue("Hello"), "  Hello again ");
    fireEvent.press(screen.getByRole("button", { name: "Remove two.pdf" }));
    unmount();
    draw(row);
    // Looks the button up at each press, since the row has been mounted anew.
    const send = () => screen.getByRole("button", { name: "Send edited message" });

    act(() => setGenerating(true));
    fireEvent.press(send());
    expect(edit).not.toHaveBeenCalled();

    act(() => setGenerating(false));
    fireEvent.press(send());
    // The spaces typed around the text are gone, the tag is back in front, and "two" is missing
    // because it was removed before the row left the screen.
    expect(edit).toHaveBeenCalledWith(shown(), `${REF} Hello again`, [file("one")]);
    expect(store.getState().editing).toBeNull();
  });
});
