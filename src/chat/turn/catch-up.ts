import { QO } from "@/api/queries";

import { buildThread, insertMessages, removeMessages, replyParentId } from "../tree/message-tree";
import { mergeTrees } from "../tree/merge-trees";
import { treeFromThread } from "../tree/saved-thread";
import type { ChatSession } from "./chat-session";

/** A prompt doesn't wait longer for what others have said. */
const LONGEST_WAIT_MS = 3000;

type Exchange = { messageId: string; childId: string; parentId: string };

/**
 * Gives the message that a prompt on its way is to follow. Another tab or device may have gone on with the chat: a
 * prompt beside what was said there would hide it.
 */
export async function followNewest(chat: ChatSession, { messageId, childId, parentId }: Exchange): Promise<string> {
  const { chatStore, chatId, queryClient } = chat;
  if (!chatStore.getState().isStored) return parentId;
  const query = { ...QO.ChatHistoryById(chatId), staleTime: 0, networkMode: "always" as const };
  const saved = await Promise.race([
    queryClient.fetchQuery(query).catch(() => undefined),
    new Promise<undefined>((resolve) => setTimeout(resolve, LONGEST_WAIT_MS)),
  ]);
  if (!saved) return parentId;
  const stored = treeFromThread(saved.data.thread);

  let newest = parentId;
  chatStore.getState().changeTree((tree) => {
    const exchange = [tree.get(messageId), tree.get(childId)].filter((message) => message !== undefined);
    const others = mergeTrees(stored, removeMessages(tree, [childId, messageId]));
    newest = replyParentId(buildThread(others));
    if (newest === parentId || exchange.length < 2) return tree;
    const [prompt, ...rest] = exchange;
    return insertMessages(others, newest, [{ ...prompt!, writtenAfter: newest }, ...rest]);
  });
  return newest;
}
