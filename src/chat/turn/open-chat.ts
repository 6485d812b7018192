import { createStore } from "zustand/vanilla";

import { UPLOAD_LIMITS } from "@/api/attachments";
import { forgetMessages } from "@/api/mutations/cached-chats";
import { useModel } from "@/models/model-store";

import { createComposerLayout } from "../composer/composer-layout";
import { createStreamingStore } from "../live/streaming-store";
import { createStagedItems } from "../staged/staged-items";
import { createChatStore } from "../store/chat-store";
import { useCurrentChat } from "../store/current-chat";
import { newChatDraftKey } from "../store/drafts";
import type { MessageTree } from "../tree/message-tree";
import { holdsThread } from "../tree/saved-thread";
import { editPrompt, regenerateAnswer } from "./answer-again";
import { findAnsweringChat } from "./answering";
import type { ChatSession } from "./chat-session";
import { sendPrompt } from "./send-prompt";

type OpenChatOptions = {
  /** A chat that is new comes without one. */
  storedId?: string;
  newId: string;
  tree?: MessageTree;
  isLoading?: boolean;
} & Pick<ChatSession, "queryClient" | "streamChat" | "projectId">;

/** Opens a chat, or takes it over as it is while it answers. */
export function openChat(options: OpenChatOptions): ChatSession {
  const { storedId, newId, projectId, tree, isLoading, queryClient, streamChat } = options;
  const answering = findAnsweringChat(storedId);
  if (answering) return answering.chat;

  const chatId = storedId ?? newId;
  const draftKey = storedId ?? newChatDraftKey(projectId);
  const chat: ChatSession = {
    chatId,
    projectId,
    chatStore: createChatStore({ chatId, tree, isThreadLoading: isLoading, projectId, draftKey }),
    streamingStore: createStreamingStore(),
    staged: createStagedItems(chatId),
    composerLayout: createComposerLayout(),
    messageMenu: createStore(() => ({ target: null })),
    glow: createStore(() => ({ seq: 0, sustain: false })),
    queryClient,
    streamChat,
    hasAnswered: false,
    send: () => void sendPrompt(chat),
    stop: () => {
      chat.haptics?.stopped();
      findAnsweringChat(chatId)?.controller.abort();
    },
    regenerate: (answer) => void regenerateAnswer(chat, answer),
    edit: (prompt, text) => void editPrompt(chat, prompt, text),
  };
  return chat;
}

/** Shows an open chat on a screen. Gives the function that leaves it again; a running answer goes on. */
export function enterChat(chat: ChatSession): () => void {
  const { chatId, chatStore, streamingStore, staged, queryClient } = chat;
  const stopWatchingModels = useModel.subscribe(({ selectedMediaModel: chosen }, { selectedMediaModel: before }) => {
    if (chosen !== before && chosen?.kind === "video") staged.getState().keepFirstImages(UPLOAD_LIMITS.imagesForVideo);
  });

  return () => {
    stopWatchingModels();
    staged.getState().reset();
    chat.messageMenu.setState({ target: null });
    chat.glow.setState({ seq: 0, sustain: false });
    chat.haptics?.cancel();
    const current = useCurrentChat.getState();
    if (current.chatId === chatId) current.clearChatId();
    // The next screen of the chat gets what was said here from the service.
    if (chat.hasAnswered) forgetMessages(queryClient, chatId);
    if (!chatStore.getState().isGenerating) streamingStore.dispose();
  };
}

/** Shows a newly loaded thread, unless the chat is answering or shows more than the thread holds. */
export function takeOverThread({ chatStore }: ChatSession, tree: MessageTree): void {
  const { isGenerating, messages, hydrate } = chatStore.getState();
  if (!isGenerating && holdsThread(tree, messages)) hydrate(tree);
}
