/*
 * Checks what a chat store keeps across two lives of the same chat id, when it clears an error,
 * and that merging a server copy preserves message objects. Creating a second store with the same
 * id stands for opening the chat again, because the draft is read on creation.
 */
import { treeFromThread } from "../tree/saved-thread";
import { createChatStore } from "./chat-store";
import { useDrafts } from "./drafts";

test("unsent text comes back with its chat", () => {
  // A single space is still text: only an empty string counts as nothing to store.
  createChatStore({ chatId: "stored" }).getState().setInput(" ");
  expect(createChatStore({ chatId: "stored" }).getState().input).toBe(" ");
  createChatStore({ chatId: "stored" }).getState().setInput("");
  expect(useDrafts.getState().drafts).toEqual({});
});

test("a link may name a chat like a member of every object", () => {
  // Every plain object inherits a `constructor` member, so an unguarded lookup by this id would
  // find a function instead of no draft.
  const chat = createChatStore({ chatId: "constructor" }).getState();
  expect([chat.input, chat.local]).toEqual(["", []]);
  chat.setInput("Half a thought");
  expect(createChatStore({ chatId: "constructor" }).getState().input).toBe("Half a thought");
});

test("an error stays until something else is typed", () => {
  const store = createChatStore({ chatId: "chat" });
  const error = new Error("Refused");
  store.getState().setError(error);
  // The input is already empty, so `setInput` returns early and leaves the error. "Hello" differs,
  // so it clears it.
  store.getState().setInput("");
  expect(store.getState().error).toBe(error);
  store.getState().setInput("Hello");
  expect(store.getState().error).toBeNull();
});

test("messages that haven't changed stay the same values when the chat is loaded again", () => {
  const message = (id: string, parentId: string, childrenId: string[]) => {
    return { id, parentId, childrenId, role: "user" as const, content: id, attachments: [], timestamp: 1 };
  };
  const [first, second] = [message("1", "root", ["2"]), message("2", "1", [])];
  // Passing `saved` makes the thread count as loaded. Otherwise `messages` would be empty and
  // there would be nothing to compare.
  const store = createChatStore({ chatId: "chat", saved: treeFromThread({ first, second }) });
  const before = store.getState().messages;
  store
    .getState()
    .mergeSaved(treeFromThread({ first, second: { ...second, childrenId: ["3"] }, third: message("3", "2", []) }));
  const after = store.getState().messages;
  expect(after).toHaveLength(3);
  expect(after[0]).toBe(before[0]);
});
