import { createContext, useContext, type ReactNode } from "react";
import { useStore } from "zustand";

import type { ChatState, ChatStore } from "./chat-store";

const ChatStoreContext = createContext<ChatStore | null>(null);

export function ChatProvider({ store, children }: { store: ChatStore; children: ReactNode }) {
  return <ChatStoreContext value={store}>{children}</ChatStoreContext>;
}

function useChat<T>(select: (chat: ChatState) => T): T {
  const store = useContext(ChatStoreContext);
  if (!store) throw new Error("Chat hooks must be used within <ChatProvider>");
  return useStore(store, select);
}

export const useChatId = () => useChat((chat) => chat.chatId);
export const useChatProjectId = () => useChat((chat) => chat.projectId);
export const useChatMessages = () => useChat((chat) => chat.messages);
export const useChatMessageCount = () => useChat((chat) => chat.messages.length);
export const useChatTree = () => useChat((chat) => chat.tree);
/** Whether an answer of this chat is under way. */
export const useChatGeneration = () => useChat((chat) => chat.isGenerating);
export const useChatThreadLoading = () => useChat((chat) => chat.isThreadLoading);
export const useChatError = () => useChat((chat) => chat.error);
export const useChatInput = () => useChat((chat) => chat.input);
export const useSetChatInput = () => useChat((chat) => chat.setInput);
export const useChatSend = () => useChat((chat) => chat.onSend);
export const useChatStop = () => useChat((chat) => chat.stop);
export const useRegenerate = () => useChat((chat) => chat.regenerate);
export const useEditingId = () => useChat((chat) => chat.editingId);
export const useSetEditingId = () => useChat((chat) => chat.setEditingId);
export const useSubmitEdit = () => useChat((chat) => chat.submitEdit);
