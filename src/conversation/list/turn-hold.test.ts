import type { ThreadMessage } from "@/chat/tree/message-tree";

import { holdNextTurn, type Circumstances, type TurnHold } from "./turn-hold";

/** "pa" is a prompt and its answer, "pw" a prompt whose answer is being written. A number makes other ones of them. */
const thread = (messages: string) =>
  (messages.match(/[paw]\d?/g) ?? []).map((id) => {
    const role = id.startsWith("p") ? "user" : "assistant";
    return { id, role, status: id.startsWith("w") ? "LOADING" : "SUCCESS" } as ThreadMessage;
  });

test.each<[string, string, number | null, string, Partial<Circumstances>, number | null]>([
  ["the first prompt", "", null, "pw", {}, 0],
  ["a later prompt takes over", "pa", 0, "pap1w1", {}, 2],
  ["an answer that is asked for again changes nothing", "pap1a1", null, "pap1w2", {}, null],
  ["a failed prompt that is sent again at the end", "pap1a1p2a2", null, "pap2a2p3w3", {}, 4],
  ["a failed prompt that is sent again in its place", "pap1a1", null, "pap2w2", {}, null],
  ["a stored chat that has loaded", "", null, "pap1a1", {}, null],
  ["words that were said elsewhere", "pa", 0, "pap1a1", {}, 0],
  ["the user doesn't want the list to move", "pa", 0, "pap1w1", { scrollsOnSend: false }, 0],
  ["a prompt that is being edited", "pap1a1", 2, "pap1a1", { editingId: "p" }, 0],
  ["an edited prompt whose answer is the last", "pap1a1", 0, "p2w2", {}, 0],
])("%s", (_name, before, heldBefore, now, circumstances, heldIndex) => {
  const messages = thread(before);
  const hold: TurnHold = { heldIndex: heldBefore, messageCount: messages.length, lastId: messages.at(-1)?.id };
  const usual = { editingId: null, scrollsOnSend: true };
  expect(holdNextTurn(hold, thread(now), { ...usual, ...circumstances }).heldIndex).toBe(heldIndex);
});
