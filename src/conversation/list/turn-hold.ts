import type { ThreadMessage } from "@/chat/tree/message-tree";

/**
 * The prompt that is held near the top while its answer grows below it, by its place in the chat: an edited prompt
 * takes the place of the one before. Once there is one, only a later prompt takes over.
 */
export type TurnHold = { messageCount: number; heldIndex: number | null };

export type Circumstances = {
  /** The prompt that is being edited. It needs a place that the keyboard leaves free. */
  editingId: string | null;
  /** A stored chat has just been loaded: nobody sent these messages now. */
  isFirstLoad: boolean;
  /** The user wants to see what was sent. */
  scrollsOnSend: boolean;
};

/**
 * A prompt that was appended is held, and one that is being edited. Answers that are asked for again add no message and
 * leave everything in its place.
 */
export function holdNextTurn(
  hold: TurnHold,
  messages: readonly ThreadMessage[],
  { editingId, isFirstLoad, scrollsOnSend }: Circumstances,
): TurnHold {
  const messageCount = messages.length;
  const edited = editingId === null ? -1 : messages.findIndex((message) => message.id === editingId);
  if (edited >= 0) return edited === hold.heldIndex ? hold : { messageCount, heldIndex: edited };
  if (messageCount === hold.messageCount) return hold;
  const added = messages.findIndex((message, index) => index >= hold.messageCount && message.role === "user");
  const isHeld = added >= 0 && !isFirstLoad && scrollsOnSend;
  return { messageCount, heldIndex: isHeld ? added : hold.heldIndex };
}
