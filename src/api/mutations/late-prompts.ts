import { MutationObserver, type QueryClient } from "@tanstack/react-query";

import { itemsIn } from "../cached-lists";
import { deleteV1UserHistoryChatId, getV1UserHistoryChatId } from "../operations";
import { isChatList } from "../queries";
import { defineChatChange, latePrompts } from "./define-chat-change";

/** Deletes a chat again, unless another device has continued it. Returns whether it is deleted. */
const deletion = defineChatChange(
  async (chatId: string) => {
    const { data } = await getV1UserHistoryChatId({ path: { chatId }, throwOnError: true });
    const prompts = Object.values(data.data.thread ?? {}).filter(({ role }) => role === "user");
    const isDeleted = prompts.every(({ id }) => latePrompts.get(chatId)?.includes(id));
    if (isDeleted) await deleteV1UserHistoryChatId({ path: { chatId }, throwOnError: true });
    else latePrompts.delete(chatId);
    return isDeleted;
  },
  (id, isDeleted = true) => (isDeleted ? [{ type: "delete", id }] : []),
);

/** Deletes a chat again that a late prompt has brought back, as soon as a list contains it. */
export function deleteAfterLatePrompts(client: QueryClient): () => void {
  return client.getQueryCache().subscribe(({ type, query }) => {
    if (type !== "updated" || latePrompts.size === 0 || !isChatList(query) || !query.state.data) return;
    const returned = itemsIn(query.state.data).filter(({ id }) => latePrompts.has(id));
    for (const { id } of returned) {
      const isRunning = client.isMutating({ predicate: ({ state }) => state.variables === id }) > 0;
      // If it fails, the next loaded list starts it again.
      if (!isRunning) new MutationObserver(client, deletion).mutate(id).catch(() => undefined);
    }
  });
}
