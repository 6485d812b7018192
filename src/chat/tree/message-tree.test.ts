import {
  activeLeafId,
  buildThread,
  createTree,
  insertMessages,
  replyParentId,
  ROOT_ID,
  updateNode,
  type MessageTree,
  type NewMessage,
} from "./message-tree";

const prompt = (id: string): NewMessage => ({ id, role: "user", status: "SUCCESS" });
const answer = (id: string, fields: Partial<NewMessage> = {}): NewMessage => ({
  id,
  role: "assistant",
  status: "SUCCESS",
  ...fields,
});
const shown = (tree: MessageTree) => buildThread(tree).map(({ id }) => id);
const failed = { error: { message: "Oh" } };

/** A chat of one exchange. */
const chat = insertMessages(createTree(), ROOT_ID, [prompt("p1"), answer("a1")], 1000);

test("regenerated answers and edited prompts take the place of the older ones, whatever the clock says", () => {
  const followed = insertMessages(chat, "a1", [prompt("p2"), answer("a2")], 2000);
  const again = insertMessages(followed, "p2", [answer("a3")], 10);
  const edited = insertMessages(again, "a1", [prompt("p3"), answer("a4")], 20);
  expect([chat, followed, again, edited].map(shown)).toEqual([
    ["p1", "a1"],
    ["p1", "a1", "p2", "a2"],
    ["p1", "a1", "p2", "a3"],
    ["p1", "a1", "p3", "a4"],
  ]);
  expect(edited.get("a2")).toBe(followed.get("a2"));
  expect(edited.get("a1")).toMatchObject({ parentId: "p1", childrenId: ["p2", "p3"], timestamp: 1000 });
});

test("a change makes a new tree, and what isn't there changes nothing", () => {
  const changed = updateNode(chat, "a1", (node) => ({ ...node, modelId: "luna" }));
  expect(changed.get("a1")?.modelId).toBe("luna");
  expect(chat.get("a1")?.modelId).toBeUndefined();
  expect(updateNode(chat, "nobody", (node) => node)).toBe(chat);
  expect(insertMessages(chat, "nobody", [prompt("p2")])).toEqual(chat);
});

test.each([
  { name: "in an empty chat", exchanges: [], parent: ROOT_ID },
  { name: "after a good answer", exchanges: [answer("a1")], parent: "a1" },
  { name: "after a failed answer", exchanges: [answer("a1"), answer("a2", failed)], parent: "a1" },
  {
    name: "after two that failed",
    exchanges: [answer("a1"), answer("a2", failed), answer("a3", failed)],
    parent: "a1",
  },
  { name: "after one that was never sent", exchanges: [answer("a1"), answer("a2", { isUnsent: true })], parent: "a1" },
  { name: "when the first one failed", exchanges: [answer("a1", failed)], parent: ROOT_ID },
])("the next prompt follows the last sound message: $name", ({ exchanges, parent }) => {
  const tree = exchanges.reduce(
    (before, message, index) =>
      insertMessages(before, activeLeafId(buildThread(before)), [
        { ...prompt(`p${index + 1}`), isUnsent: message.isUnsent },
        message,
      ]),
    createTree(),
  );
  expect(replyParentId(buildThread(tree))).toBe(parent);
});
