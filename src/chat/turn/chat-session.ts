import type { QueryClient } from "@tanstack/react-query";
import { createStore, type StoreApi } from "zustand/vanilla";

import type { streamChat } from "@/api/chats";
import type { TurnHaptics } from "@/utils/haptics";

import { createStreamingStore, type StreamingStore } from "../live/streaming-store";
import { createChatStore, type ChatStore } from "../store/chat-store";
import { newChatDraftKey } from "../store/drafts";
import type { MessageTree } from "../tree/message-tree";
import { findAnsweringChat } from "./answering";

/** The glow at a chat's first prompt: it plays for each new number, and stays while it is held. */
type FirstPromptGlow = {
  seq: number;
  sustain: boolean;
};

/** An open chat. Its stores stay with a turn that outlives the screen, and a later screen takes them over. */
export type ChatSession = {
  readonly chatId: string;
  readonly projectId?: string;
  readonly chatStore: ChatStore;
  readonly streamingStore: StreamingStore;
  readonly glow: StoreApi<FirstPromptGlow>;
  readonly queryClient: QueryClient;
  readonly streamChat: typeof streamChat;
  /** The chat was opened while it answered, and shows what it showed then. */
  readonly wasAnswering: boolean;
  /** Those of the latest turn that was started here. */
  haptics?: TurnHaptics;
  /** Whether the chat has answered since it was opened, so that its stored copy is out of date. */
  hasAnswered: boolean;
};

type OpenChatOptions = {
  /** A chat that is new comes without one. */
  storedId?: string;
  newId: string;
  tree?: MessageTree;
  isLoading?: boolean;
} & Pick<ChatSession, "queryClient" | "streamChat" | "projectId">;

export function openChat(options: OpenChatOptions): ChatSession {
  const { storedId, newId, projectId, tree, isLoading, queryClient, streamChat } = options;
  const answering = findAnsweringChat(storedId);
  const chatId = storedId ?? newId;
  const draftKey = storedId ?? newChatDraftKey(projectId);
  return {
    chatId,
    projectId,
    chatStore:
      answering?.chatStore ?? createChatStore({ chatId, tree, isThreadLoading: isLoading, projectId, draftKey }),
    streamingStore: answering?.streamingStore ?? createStreamingStore(),
    glow: createStore(() => ({ seq: 0, sustain: false })),
    queryClient,
    streamChat,
    wasAnswering: answering !== undefined,
    hasAnswered: answering !== undefined,
  };
}
