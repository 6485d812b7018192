import type { ThreadMessage } from "@/chat/tree/message-tree";

import { holdNextTurn, type Circumstances, type TurnHold } from "./turn-hold";

/** "pa" is a prompt and its answer. */
const thread = (roles: string) =>
  [...roles].map(
    (role, index) => ({ id: `${role}${index}`, role: role === "p" ? "user" : "assistant" }) as ThreadMessage,
  );

test.each<[string, TurnHold, string, Partial<Circumstances>, number | null]>([
  ["the first prompt", { messageCount: 0, heldIndex: null }, "pa", {}, 0],
  ["a later prompt takes over", { messageCount: 2, heldIndex: 0 }, "papa", {}, 2],
  ["an answer that is asked for again changes nothing", { messageCount: 4, heldIndex: 2 }, "papa", {}, 2],
  [
    "a stored chat that has loaded holds nothing",
    { messageCount: 0, heldIndex: null },
    "papa",
    { isFirstLoad: true },
    null,
  ],
  ["the user doesn't want the list to move", { messageCount: 2, heldIndex: 0 }, "papa", { scrollsOnSend: false }, 0],
  ["a prompt that is being edited", { messageCount: 4, heldIndex: 2 }, "papa", { editingId: "p0" }, 0],
  ["an edited prompt whose answer is the last", { messageCount: 4, heldIndex: 0 }, "pa", {}, 0],
])("%s", (_name, hold, roles, circumstances, heldIndex) => {
  const usual = { editingId: null, isFirstLoad: false, scrollsOnSend: true };
  expect(holdNextTurn(hold, thread(roles), { ...usual, ...circumstances }).heldIndex).toBe(heldIndex);
});
