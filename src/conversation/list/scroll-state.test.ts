import type { ThreadMessage } from "@/chat/tree/message-tree";

import { initialScrollState, updateScrollState, type ScrollState } from "./scroll-state";

/** "pa" is a prompt and its answer, "pw" a prompt whose answer is being written. A number makes other ones of them. */
const thread = (messages: string) =>
  (messages.match(/[paw]\d?/g) ?? []).map((id) => {
    const role = id.startsWith("p") ? "user" : "assistant";
    return { id, role, status: id.startsWith("w") ? "LOADING" : "SUCCESS" } as ThreadMessage;
  });

const USUAL = { kind: "messages", editingId: null, scrollsOnSend: true } as const;

test.each<[string, string, number | null, string, object, number | null]>([
  ["the first prompt", "", null, "pw", {}, 0],
  ["a later prompt takes over", "pa", 0, "pap1w1", {}, 2],
  ["an answer that is asked for again changes nothing", "pap1a1", null, "pap1w2", {}, null],
  ["a failed prompt that is sent again at the end", "pap1a1p2a2", null, "pap2a2p3w3", {}, 4],
  ["a failed prompt that is sent again in its place", "pap1a1", null, "pap2w2", {}, null],
  ["a saved chat that has loaded", "", null, "pap1a1", {}, null],
  ["messages of another device", "pa", 0, "pap1a1", {}, 0],
  ["the user doesn't want the list to move", "pa", 0, "pap1w1", { scrollsOnSend: false }, 0],
  ["a prompt that is being edited", "pap1a1", 2, "pap1a1", { editingId: "p" }, 0],
  ["an edited prompt whose answer is the last", "pap1a1", 0, "p2w2", {}, 0],
])("%s", (_name, before, heldBefore, now, circumstances, heldIndex) => {
  const scrolling: ScrollState = { ...initialScrollState(thread(before)), heldIndex: heldBefore };
  expect(updateScrollState(scrolling, { ...USUAL, messages: thread(now), ...circumstances }).heldIndex).toBe(heldIndex);
});

const [sent, next] = ["pap1w1", "pap1a1p2w2"].map((now) => ({ ...USUAL, messages: thread(now) }));
const [end, hand] = [{ kind: "scrolled to end" }, { kind: "scrolled by hand" }] as const;

test.each([
  { name: "a saved chat", events: [], isFollowing: true },
  { name: "a saved chat that is scrolled", events: [hand], isFollowing: true },
  { name: "a prompt that was sent", events: [sent!], isFollowing: false },
  { name: "a prompt whose answer's end was asked for", events: [sent!, end], isFollowing: true },
  { name: "one that the user has then scrolled away from", events: [sent!, end, hand], isFollowing: false },
  { name: "the prompt after it", events: [sent!, end, next!], isFollowing: false },
  { name: "an edit of it", events: [sent!, end, { ...sent!, editingId: "p1" }], isFollowing: false },
])("keeping to the end with $name: $isFollowing", ({ events, isFollowing }) => {
  expect(events.reduce(updateScrollState, initialScrollState(thread("pa"))).isFollowing).toBe(isFollowing);
});
