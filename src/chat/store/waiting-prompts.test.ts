/*
 * Writes prompts in the older stored form to the device, loads the store, and checks that they
 * appear below the answer they were written after, each with its error.
 */
import { unsentStorage } from "@/utils/storage";

import { joinThread } from "../tree/exchanges";
import { insertMessages } from "../test-support";
import { createTree, ROOT_ID } from "../tree/message-tree";

test("prompts that an earlier version has kept are taken over, where they stood", () => {
  const prompt = { parentId: "a", writtenAfter: "a", attachments: [], timestamp: 3 };
  const waiting = [
    { ...prompt, id: "one", content: "One", answerId: "1", error: { message: "Lost." } },
    { ...prompt, id: "two", content: "Two", answerId: "2" },
  ];
  // Must come before the module is required below, or the store would start without these prompts.
  unsentStorage.set("waiting-prompts", JSON.stringify({ state: { waiting: { chat: waiting } }, version: 1 }));
  const saved = insertMessages(createTree(), ROOT_ID, [
    { id: "p", role: "user", status: "SUCCESS" },
    { id: "a", role: "assistant", status: "SUCCESS" },
  ]);
  // The store reads the device when its file is first asked for.
  const { recallExchanges } = jest.requireActual<typeof import("./waiting-prompts")>("./waiting-prompts");
  const thread = joinThread({ saved, own: recallExchanges("chat") });
  // Shows the error text in place of the id. "one" brings its own error, while "two" has none and
  // gets the offline text on recall.
  expect(thread.map(({ id, error }) => error?.message ?? id)).toEqual([
    ...["p", "a"],
    ...["one", "Lost."],
    ...["two", "Connection lost. Check your internet and try again."],
  ]);
});
