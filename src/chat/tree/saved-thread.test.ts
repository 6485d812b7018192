import type { ChatThread, HistoryMessage } from "@/api/records";

import { buildThread, ROOT_ID } from "./message-tree";
import { treeFromThread } from "./saved-thread";

const message = (id: string, fields: Partial<HistoryMessage> = {}): HistoryMessage => ({
  id,
  role: "user",
  content: id,
  timestamp: 0,
  ...fields,
});
const threadOf = (...messages: HistoryMessage[]): ChatThread =>
  Object.fromEntries(messages.map((saved) => [saved.id, saved]));

test.each<{ name: string; thread: ChatThread | null; shown: string[] }>([
  { name: "no thread", thread: null, shown: [] },
  {
    name: "a chain, with a system message on the way",
    thread: threadOf(
      message("s", { role: "system", parentId: ROOT_ID, childrenId: ["p"] }),
      message("p", { parentId: "s", childrenId: ["a", "gone", "p"] }),
      message("a", { parentId: "p", role: "assistant" }),
    ),
    shown: ["p", "a"],
  },
  {
    name: "the newest child, in either form of time",
    thread: threadOf(
      message("p", { childrenId: ["bad", "a", "b"], timestamp: "2025-01-01T00:00:00Z" }),
      message("bad", { parentId: "p", timestamp: "yesterday" }),
      message("a", { parentId: "p", timestamp: Date.UTC(2025, 1, 1) }),
      message("b", { parentId: "p", timestamp: "2025-01-15T00:00:00.000Z" }),
    ),
    shown: ["p", "a"],
  },
  {
    name: "the later of equally new children, one that its parent doesn't list last",
    thread: threadOf(
      message("p", { childrenId: ["b"] }),
      message("a", { parentId: "p" }),
      message("b", { parentId: "p" }),
    ),
    shown: ["p", "a"],
  },
  {
    name: "the same of two answers",
    thread: threadOf(
      message("p", { childrenId: ["b"] }),
      message("a", { parentId: "p", role: "assistant" }),
      message("b", { parentId: "p", role: "assistant" }),
    ),
    shown: ["p", "a"],
  },
  {
    name: "messages whose parent is missing or themselves",
    thread: threadOf(message("a", { parentId: "gone", timestamp: 1 }), message("b", { parentId: "b", timestamp: 2 })),
    shown: ["b"],
  },
  {
    name: "a circle once",
    thread: threadOf(message("a", { childrenId: ["b"] }), message("b", { parentId: "a", childrenId: ["a"] })),
    shown: ["a", "b"],
  },
])("a saved chat shows $name", ({ thread, shown }) => {
  expect(buildThread(treeFromThread(thread)).map(({ id }) => id)).toEqual(shown);
});

test("a saved message keeps its attachments without links, and who chose its model", () => {
  const attachments = [
    { id: "i", type: "IMAGE" as const },
    { id: "l", type: "LINK" as const },
  ];
  const tree = treeFromThread(
    threadOf(
      message("p", { attachments }),
      message("a", { role: "assistant", parentId: "p", contentV2: [{ type: "PROGRESS", name: "Zephal Magic" }] }),
      message("old", { role: "assistant", parentId: "p", content: "Hi!" }),
    ),
  );
  expect(tree.get("p")).toMatchObject({ parts: [{ type: "text", text: "p" }], attachments: [{ id: "i" }] });
  expect(tree.get("a")?.isMagic).toBe(true);
  expect(tree.get("old")).toMatchObject({ parts: [{ type: "text", text: "Hi!" }], isMagic: undefined });
});
