import { isAnswering, type ThreadMessage } from "@/chat/tree/message-tree";

/** What the list of a chat does by itself while the chat grows. */
export type Scrolling = {
  /**
   * The prompt that is held near the top while its answer grows below it, by its place in the chat: an edited prompt
   * takes the place of the one before. Once there is one, only a later prompt takes over.
   */
  heldIndex: number | null;
  /** The list keeps to its end, for readers who are there. Else it stands still. */
  isFollowing: boolean;
  messageCount: number;
  lastId?: string;
};

export type ScrollingEvent =
  | {
      kind: "messages";
      messages: readonly ThreadMessage[];
      /** The prompt that is being edited. It needs a place that the keyboard leaves free. */
      editingId: string | null;
      /** The user wants to see what was sent. */
      scrollsOnSend: boolean;
    }
  /** By the button, or by the keyboard that opens. */
  | { kind: "end asked for" }
  | { kind: "taken in hand" };

const lookOf = (messages: readonly ThreadMessage[]) => ({
  messageCount: messages.length,
  lastId: messages.at(-1)?.id,
});

export const openScrolling = (messages: readonly ThreadMessage[]): Scrolling => ({
  heldIndex: null,
  isFollowing: true,
  ...lookOf(messages),
});

export function scroll(now: Scrolling, event: ScrollingEvent): Scrolling {
  const follow = (isFollowing: boolean) => (isFollowing === now.isFollowing ? now : { ...now, isFollowing });
  if (event.kind === "end asked for") return follow(true);
  if (event.kind === "taken in hand") return follow(now.heldIndex === null);

  const { messages, editingId, scrollsOnSend } = event;
  const hold = (heldIndex: number) => ({ ...lookOf(messages), heldIndex, isFollowing: false });
  const edited = editingId === null ? -1 : messages.findIndex(({ id }) => id === editingId);
  if (edited >= 0) return edited === now.heldIndex && !now.isFollowing ? now : hold(edited);

  const { messageCount, lastId } = lookOf(messages);
  if (messageCount === now.messageCount && lastId === now.lastId) return now;
  // A failed prompt that is sent again goes behind those that came after it.
  const isBehind = () => lastId !== now.lastId && messages.some(({ id }) => id === now.lastId);
  const last = messages.at(-1);
  const isSent = last !== undefined && isAnswering(last) && (messageCount > now.messageCount || isBehind());
  // Answers that are asked for again leave everything in its place, and so does what was said before or elsewhere.
  if (!isSent || !scrollsOnSend) return { ...now, messageCount, lastId };
  return hold(messages.findLastIndex(({ role }) => role === "user"));
}
