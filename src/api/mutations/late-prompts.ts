import { MutationObserver, type QueryClient } from "@tanstack/react-query";

import { isLoad, itemsIn } from "../cached-lists";
import { latePromptsOf, storeLatePrompts } from "../chat-changes";
import { deleteV1UserHistoryChatId, getV1UserHistoryChatId } from "../operations";
import { isChatList } from "../queries";
import { defineChatChange } from "./define-chat-change";

/** Deletes a chat again, unless another device has continued it. Returns whether it is deleted. */
const deletion = defineChatChange(
  async ({ chatId, late }: { chatId: string; late: readonly string[] }) => {
    const { data } = await getV1UserHistoryChatId({ path: { chatId }, throwOnError: true });
    const prompts = Object.values(data.data.thread ?? {}).filter(({ role }) => role === "user");
    const isOnlyLate = prompts.every(({ id }) => late.includes(id));
    if (isOnlyLate) await deleteV1UserHistoryChatId({ path: { chatId }, throwOnError: true });
    return isOnlyLate;
  },
  ({ chatId }, isDeleted = true) => (isDeleted ? [{ type: "delete", id: chatId }] : []),
  { isUrgent: true },
);

/** Deletes a chat again that a late prompt has brought back, as soon as a loaded list contains it. */
export function deleteAfterLatePrompts(client: QueryClient): () => void {
  return client.getQueryCache().subscribe((event) => {
    // A list that was stored before the deletion may still contain the chat.
    if (!isLoad(event) || !isChatList(event.query)) return;
    for (const { id: chatId } of itemsIn(event.query.state.data as object)) {
      const late = latePromptsOf(chatId);
      if (!late) continue;
      // Only once: a server that refuses it would be asked again with each loaded list.
      storeLatePrompts(chatId, undefined);
      if (late.length > 0) new MutationObserver(client, deletion).mutate({ chatId, late }).catch(() => undefined);
    }
  });
}
