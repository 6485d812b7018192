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
