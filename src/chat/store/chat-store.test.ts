import { treeFromThread } from "../tree/saved-thread";
import { createChatStore } from "./chat-store";
import { useDrafts } from "./drafts";

beforeEach(() => void jest.useFakeTimers());
afterEach(() => void jest.useRealTimers());

test("an error goes by itself, each after its full time", () => {
  const store = createChatStore({ chatId: "chat" });
  const shown = () => store.getState().error;
  const [first, second] = [new Error("First"), new Error("Second")];
  store.getState().setError(first);
  jest.advanceTimersByTime(3000);
  store.getState().setError(second);
  jest.advanceTimersByTime(5999);
  expect(shown()).toBe(second);
  jest.advanceTimersByTime(1);
  expect(shown()).toBeNull();
  store.getState().setError(first);
  store.getState().setError(null);
  expect(jest.getTimerCount()).toBe(0);
});

test("unsent text comes back with its chat", () => {
  createChatStore({ chatId: "stored" }).getState().setInput(" ");
  expect(createChatStore({ chatId: "stored" }).getState().input).toBe(" ");
  createChatStore({ chatId: "stored" }).getState().setInput("");
  expect(useDrafts.getState().drafts).toEqual({});
});

test("messages that haven't changed stay the same values when the chat is loaded again", () => {
  const message = (id: string, parentId: string, childrenId: string[]) => {
    return { id, parentId, childrenId, role: "user" as const, content: id, attachments: [], timestamp: 1 };
  };
  const [first, second] = [message("1", "root", ["2"]), message("2", "1", [])];
  const store = createChatStore({ chatId: "chat", saved: treeFromThread({ first, second }) });
  const before = store.getState().messages;
  store
    .getState()
    .mergeSaved(treeFromThread({ first, second: { ...second, childrenId: ["3"] }, third: message("3", "2", []) }));
  const after = store.getState().messages;
  expect(after).toHaveLength(3);
  expect(after[0]).toBe(before[0]);
});
