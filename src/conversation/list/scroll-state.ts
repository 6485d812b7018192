import { isAnswering, type ThreadMessage } from "@/chat/tree/message-tree";

/** How the message list scrolls by itself while the chat grows. */
export type ScrollState = {
  /**
   * The index of the prompt that is held near the top while its answer grows below it. Not its id, because an edited
   * prompt replaces the one before and has a new id. Null until a prompt is sent.
   */
  heldIndex: number | null;
  /** If the list is at its end, it stays there while it grows. Otherwise it doesn't move. */
  isFollowing: boolean;
  messageCount: number;
  lastId?: string;
};

export type ScrollEvent =
  | {
      kind: "messages";
      messages: readonly ThreadMessage[];
      /** The prompt that is being edited. It is held too, so that the keyboard doesn't cover it. */
      editingId: string | null;
      /** The user's setting: scroll to a prompt when it is sent. */
      scrollsOnSend: boolean;
    }
  /** The user pressed the button for it, or opened the keyboard. */
  | { kind: "scrolled to end" }
  | { kind: "scrolled by hand" };

const latestOf = (messages: readonly ThreadMessage[]) => ({
  messageCount: messages.length,
  lastId: messages.at(-1)?.id,
});

export const initialScrollState = (messages: readonly ThreadMessage[]): ScrollState => ({
  heldIndex: null,
  isFollowing: true,
  ...latestOf(messages),
});

export function updateScrollState(now: ScrollState, event: ScrollEvent): ScrollState {
  const follow = (isFollowing: boolean) => (isFollowing === now.isFollowing ? now : { ...now, isFollowing });
  if (event.kind === "scrolled to end") return follow(true);
  if (event.kind === "scrolled by hand") return follow(now.heldIndex === null);

  const { messages, editingId, scrollsOnSend } = event;
  const hold = (heldIndex: number) => ({ ...latestOf(messages), heldIndex, isFollowing: false });
  const edited = editingId === null ? -1 : messages.findIndex(({ id }) => id === editingId);
  if (edited >= 0) return edited === now.heldIndex && !now.isFollowing ? now : hold(edited);

  const { messageCount, lastId } = latestOf(messages);
  if (messageCount === now.messageCount && lastId === now.lastId) return now;
  // A failed prompt that is sent again moves to the end of the chat, without adding a message.
  const isMovedToEnd = () => lastId !== now.lastId && messages.some(({ id }) => id === now.lastId);
  const last = messages.at(-1);
  const isSent = last !== undefined && isAnswering(last) && (messageCount > now.messageCount || isMovedToEnd());
  // Nothing moves for an answer that is generated again, nor for messages that are loaded from the server.
  if (!isSent || !scrollsOnSend) return { ...now, messageCount, lastId };
  return hold(messages.findLastIndex(({ role }) => role === "user"));
}
