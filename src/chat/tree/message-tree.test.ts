import { insertMessages, type NewMessage } from "../test-support";
import { buildThread, createTree, ROOT_ID, type MessageTree } from "./message-tree";

const prompt = (id: string): NewMessage => ({ id, role: "user", status: "SUCCESS" });
const answer = (id: string, fields: Partial<NewMessage> = {}): NewMessage => ({
  id,
  role: "assistant",
  status: "SUCCESS",
  ...fields,
});
const shown = (tree: MessageTree) => buildThread(tree).map(({ id }) => id);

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

test("an incomplete answer to an edited prompt replaces the last exchange, but hides no more than that", () => {
  const parts = [{ type: "text" as const, text: "Yes" }];
  const usage = { totals: {}, tools: {} };
  const first = insertMessages(createTree(), ROOT_ID, [prompt("p1"), answer("a1", { parts, usage })], 1000);
  const edit = [prompt("p3"), answer("a3", { parts })];
  expect(shown(insertMessages(first, ROOT_ID, edit, 3000))).toEqual(["p3", "a3"]);
  const second = insertMessages(first, "a1", [prompt("p2"), answer("a2", { parts, usage })], 2000);
  expect(shown(insertMessages(second, "a1", edit, 3000))).toEqual(["p1", "a1", "p3", "a3"]);
  expect(shown(insertMessages(second, ROOT_ID, edit, 3000))).toEqual(["p1", "a1", "p2", "a2"]);
});
