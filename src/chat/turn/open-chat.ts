import { focusManager } from "@tanstack/react-query";
import { createStore } from "zustand/vanilla";

import { UPLOAD_LIMITS } from "@/api/attachments";
import { useModel } from "@/models/model-store";
import { currentAccount, resetOnSignOut } from "@/utils/stores";

import { createComposerLayout } from "../composer/composer-layout";
import { createStreamingStore } from "../live/streaming-store";
import { createStagedItems } from "../staged/staged-items";
import { createChatStore, isGenerating } from "../store/chat-store";
import { useCurrentChat } from "../store/current-chat";
import { adoptDrafts, useDrafts } from "../store/drafts";
import { createRowMemory } from "../store/kept-state";
import { keepUnsaved, NOTHING_UNSAVED } from "../store/unsaved-exchanges";
import type { MessageTree } from "../tree/message-tree";
import { findAnsweringChat } from "./answering";
import type { ChatSession } from "./chat-session";
import { withdrawVideos } from "./consent-answers";
import { refreshBeforePrompt } from "./refresh-chat";
import { editPrompt, regenerateAnswer, sendPrompt } from "./send-prompt";

/** So many chats stay at hand as they were left. */
const MOST_CHATS = 5;

/** Those opened or left last, the latest at the end. */
const chatsAtHand = new Map<string, ChatSession>();
resetOnSignOut(() => chatsAtHand.clear());

function keepAtHand(chat: ChatSession): void {
  chatsAtHand.delete(chat.chatId);
  chatsAtHand.set(chat.chatId, chat);
  const [oldest] = chatsAtHand.keys();
  if (chatsAtHand.size > MOST_CHATS && oldest !== undefined) chatsAtHand.delete(oldest);
}

/**
 * For a chat that is to be deleted: an answer that goes on would store it again. Tells whether the server may have the
 * chat; of one that it doesn't know nothing is left.
 */
export function stopAnswering(chatId: string): boolean {
  const answering = findAnsweringChat(chatId);
  const chat = findOpenChat(chatId)?.chatStore.getState();
  answering?.controller.abort();
  if (chat?.isStored !== false) return true;
  chat.forget();
  return answering !== undefined;
}

/** Leaves nothing of a deleted chat on the device. */
export function forgetChat(chatId: string): void {
  findOpenChat(chatId)?.chatStore.getState().forget();
  stopAnswering(chatId);
  chatsAtHand.delete(chatId);
  keepUnsaved(chatId, NOTHING_UNSAVED);
  useDrafts.getState().setDraft(chatId, "");
}

type OpenChatOptions = {
  /** A chat that is new comes without one. */
  storedId?: string;
  newId: string;
  /** What the server has stored of it, once that is known. */
  saved?: MessageTree;
} & Pick<ChatSession, "queryClient" | "streamChat" | "projectId">;

/** The chat as it was left, if it is still at hand. While it answers it always is. */
export const findOpenChat = (chatId: string | undefined): ChatSession | undefined =>
  findAnsweringChat(chatId)?.chat ?? chatsAtHand.get(chatId ?? "");

const isAnswering = (chatId: string) => findAnsweringChat(chatId) !== undefined;

/** Opens a chat, or takes it over as it was left. */
export function openChat(options: OpenChatOptions): ChatSession {
  const { storedId, newId, projectId, saved, queryClient, streamChat } = options;
  const left = findOpenChat(storedId);
  if (left) {
    left.projectId = projectId;
    return left;
  }

  const chatId = storedId ?? newId;
  const chat: ChatSession = {
    chatId,
    projectId,
    chatStore: createChatStore({
      chatId,
      saved,
      newChatKey: storedId === undefined ? adoptDrafts(newId, isAnswering, projectId) : undefined,
    }),
    streamingStore: createStreamingStore(),
    staged: createStagedItems(chatId),
    composerLayout: createComposerLayout(),
    messageMenu: createStore(() => ({ target: null })),
    glow: createStore(() => ({ seq: 0, sustain: false })),
    rowMemory: createRowMemory(),
    queryClient,
    streamChat,
    send: () => void sendPrompt(chat),
    stop: () => {
      chat.haptics?.stopped();
      findAnsweringChat(chatId)?.controller.abort();
      withdrawVideos(chat, chat.streamingStore.get());
    },
    regenerate: (answer) => void regenerateAnswer(chat, answer),
    edit: (prompt, text) => void editPrompt(chat, prompt, text),
  };
  chat.chatStore.subscribe(({ input }, before) => {
    if (input && input !== before.input) refreshBeforePrompt(chat);
  });
  return chat;
}

/** Shows an open chat on a screen. Gives the function that leaves it again; a running answer goes on. */
export function enterChat(chat: ChatSession): () => void {
  const { chatId, chatStore, streamingStore, staged } = chat;
  const owner = currentAccount();
  keepAtHand(chat);
  const stopWatchingModels = useModel.subscribe(({ selectedMediaModel: chosen }, { selectedMediaModel: before }) => {
    if (chosen !== before && chosen?.kind === "video") staged.getState().keepFirstImages(UPLOAD_LIMITS.imagesForVideo);
  });

  // Whoever comes back to the app may have gone on with the chat elsewhere.
  const stopWatchingFocus = focusManager.subscribe((isFocused) => {
    chat.refresh = undefined;
    if (isFocused && chatStore.getState().input) refreshBeforePrompt(chat);
  });

  return () => {
    stopWatchingModels();
    stopWatchingFocus();
    staged.getState().reset();
    chat.messageMenu.setState({ target: null });
    chat.glow.setState({ seq: 0, sustain: false });
    chat.haptics?.cancel();
    const current = useCurrentChat.getState();
    if (current.chatId === chatId) current.clearChatId();
    if (!isGenerating(chatStore.getState())) streamingStore.dispose();
    // At a sign-out the screen closes after all that is the account's has gone.
    if (currentAccount() === owner) keepAtHand(chat);
  };
}
