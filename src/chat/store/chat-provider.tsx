/*
 * Hands one `ChatSession` down the React tree and gives views narrow hooks to read it.
 * `useChatSession` takes the session from context. The other hooks read a plain field of it or
 * subscribe to one of its zustand stores through a selector, so a view renders again only when its
 * selected value changes. Whether prompts may be sent travels in a context of its own.
 */
import { createContext, useContext, type ReactNode } from "react";
import { useStore, type StoreApi } from "zustand";

import type { ChatSession } from "../turn/chat-session";
import { isGenerating, type ChatState } from "./chat-store";

const Context = createContext<ChatSession | null>(null);
/**
 * The default is true, so without a provider `useIsWritable` returns true, whereas the session
 * hooks throw.
 */
const WritableContext = createContext(true);

type ChatProviderProps = {
  chat: ChatSession;
  /** Whether the user may send prompts here. */
  isWritable?: boolean;
  children: ReactNode;
};

export const ChatProvider = ({ chat, isWritable = true, children }: ChatProviderProps) => (
  <Context value={chat}>
    <WritableContext value={isWritable}>{children}</WritableContext>
  </Context>
);

/** Whether the user may send prompts in this chat. */
export const useIsWritable = (): boolean => useContext(WritableContext);

/** The chat of the `ChatProvider` around the view. */
export function useChatSession(): ChatSession {
  const chat = useContext(Context);
  if (!chat) throw new Error("Chat hooks must be used within <ChatProvider>");
  return chat;
}

type StateOf<Store> = Store extends StoreApi<infer State> ? State : never;

/**
 * The selected value is compared by identity, so `select` should return a primitive or something
 * held in the state. An object built inside it would count as changed on every update.
 */
const useChat = <T,>(select: (chat: ChatState) => T): T => useStore(useChatSession().chatStore, select);

export const useChatId = () => useChatSession().chatId;
export const useChatProjectId = () => useChatSession().projectId;
export const useChatMessages = () => useChat((chat) => chat.messages);
/**
 * Selecting the number keeps its views still while an answer grows, since that replaces `messages`
 * but not its length.
 */
export const useChatMessageCount = () => useChat((chat) => chat.messages.length);
/** Whether an answer is being generated in this chat. */
export const useChatGeneration = () => useChat(isGenerating);
export const useChatThreadLoading = () => useChat((chat) => chat.isThreadLoading);
export const useChatError = () => useChat((chat) => chat.error);
export const useChatInput = () => useChat((chat) => chat.input);
export const useSetChatInput = () => useChat((chat) => chat.setInput);
export const useEditing = () => useChat((chat) => chat.editing);
/**
 * Every change to an edit makes a new `editing` object, but the id stays equal, so rows that only
 * ask which message is edited don't render again.
 */
export const useEditingId = () => useChat((chat) => chat.editing?.messageId ?? null);
export const useSetEditing = () => useChat((chat) => chat.setEditing);

/** The attachments and chat reference that the next prompt will have. */
export const useStagedItems = <T,>(select: (staged: StateOf<ChatSession["staged"]>) => T): T =>
  useStore(useChatSession().staged, select);

export const useComposerLayout = <T,>(select: (layout: StateOf<ChatSession["composerLayout"]>) => T): T =>
  useStore(useChatSession().composerLayout, select);
