import { isAnswering, type ThreadMessage } from "@/chat/tree/message-tree";

/**
 * The prompt that is held near the top while its answer grows below it, by its place in the chat: an edited prompt
 * takes the place of the one before. Once there is one, only a later prompt takes over.
 */
export type TurnHold = { heldIndex: number | null; messageCount: number; lastId?: string };

export type Circumstances = {
  /** The prompt that is being edited. It needs a place that the keyboard leaves free. */
  editingId: string | null;
  /** The user wants to see what was sent. */
  scrollsOnSend: boolean;
};

/**
 * A prompt that was sent is held, and one that is being edited. Answers that are asked for again leave everything in
 * its place, and so does what was said before and has only been loaded now.
 */
export function holdNextTurn(
  hold: TurnHold,
  messages: readonly ThreadMessage[],
  { editingId, scrollsOnSend }: Circumstances,
): TurnHold {
  const last = messages.at(-1);
  const seen = { messageCount: messages.length, lastId: last?.id };
  const edited = editingId === null ? -1 : messages.findIndex((message) => message.id === editingId);
  if (edited >= 0) return edited === hold.heldIndex ? hold : { ...seen, heldIndex: edited };
  if (seen.messageCount === hold.messageCount && seen.lastId === hold.lastId) return hold;
  // A failed prompt that is sent again goes behind those that came after it.
  const isBehind = () => seen.lastId !== hold.lastId && messages.some(({ id }) => id === hold.lastId);
  const isSent = last !== undefined && isAnswering(last) && (seen.messageCount > hold.messageCount || isBehind());
  const sent = messages.findLastIndex(({ role }) => role === "user");
  return { ...seen, heldIndex: isSent && scrollsOnSend ? sent : hold.heldIndex };
}
