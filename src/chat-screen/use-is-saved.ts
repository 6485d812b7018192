import { useSyncExternalStore } from "react";

import { findOpenChat } from "@/chat/turn/open-chat";

const noSubscription = () => () => {};

/** Whether the server knows a chat: it can't rename or share one whose first prompt is still on its way. */
export function useIsSaved(chatId: string | undefined): boolean {
  const store = findOpenChat(chatId)?.chatStore;
  return useSyncExternalStore(store?.subscribe ?? noSubscription, () => store?.getState().isSaved ?? true);
}
