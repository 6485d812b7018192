import type { ThreadMessage } from "@/chat/tree/message-tree";

/**
 * The prompt that is held near the top while its answer grows below it, by its place in the chat: an edited prompt
 * takes the place of the one before. Once there is one, only a later prompt takes over.
 */
export type TurnHold = { messageCount: number; heldIndex: number | null };

type Circumstances = {
  /** A stored chat has just been loaded: nobody sent these messages now. */
  isFirstLoad: boolean;
  /** The user wants to see what was sent. */
  scrollsOnSend: boolean;
};

/** A prompt that was appended is held. Answers that are asked for again and edited prompts add no message. */
export function holdNextTurn(
  hold: TurnHold,
  messages: readonly ThreadMessage[],
  { isFirstLoad, scrollsOnSend }: Circumstances,
): TurnHold {
  const messageCount = messages.length;
  if (messageCount === hold.messageCount) return hold;
  const added = messages.findIndex((message, index) => index >= hold.messageCount && message.role === "user");
  const isHeld = added >= 0 && !isFirstLoad && scrollsOnSend;
  return { messageCount, heldIndex: isHeld ? added : hold.heldIndex };
}
