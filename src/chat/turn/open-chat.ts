import { focusManager } from "@tanstack/react-query";
import { createStore } from "zustand/vanilla";

import { UPLOAD_LIMITS } from "@/api/attachments";
import { useModel } from "@/models/model-store";
import { currentAccount, resetOnSignOut } from "@/utils/stores";

import { createComposerLayout } from "../composer/composer-layout";
import { createStreamingStore } from "../live/streaming-store";
import { createStagedItems, type StagedItemsStore } from "../staged/staged-items";
import { createChatStore, isGenerating } from "../store/chat-store";
import { useCurrentChat } from "../store/current-chat";
import { useDrafts } from "../store/drafts";
import { createRowStates } from "../store/row-states";
import { findUnsentChat, storeNewChat, loadNewChat } from "../store/new-chats";
import { storeUnsaved, NOTHING_UNSAVED } from "../store/unsaved-exchanges";
import type { MessageTree } from "../tree/message-tree";
import { findAnsweringChat } from "./answering";
import type { ChatSession } from "./chat-session";
import { stopVideos } from "./video-consents";
import { refreshBeforePrompt } from "./refresh-chat";
import { editPrompt, regenerateAnswer, sendPrompt } from "./send-prompt";

/** So many chats stay at hand as they were left. */
const MAX_RECENT_CHATS = 5;

/** Those opened or left last, the latest at the end. */
const recentChats = new Map<string, ChatSession>();
resetOnSignOut(() => recentChats.clear());

function keepRecent(chat: ChatSession): void {
  recentChats.delete(chat.chatId);
  recentChats.set(chat.chatId, chat);
  const [oldest] = recentChats.keys();
  if (recentChats.size > MAX_RECENT_CHATS && oldest !== undefined) recentChats.delete(oldest);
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
  recentChats.delete(chatId);
  storeUnsaved(chatId, NOTHING_UNSAVED);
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
  findAnsweringChat(chatId)?.chat ?? recentChats.get(chatId ?? "");

const isAnswering = (chatId: string) => findAnsweringChat(chatId) !== undefined;

/** What was written in a chat before the server knew it goes on in the one that is opened under its id. */
function restoreNewChat(chatId: string, staged: StagedItemsStore, isStored: boolean): void {
  const left = loadNewChat(chatId);
  if (!left) return;
  findOpenChat(chatId)?.chatStore.getState().forget();
  recentChats.delete(chatId);
  staged.getState().putBack(left.attachments, left.chatRef);
  if (isStored) useDrafts.getState().setDraft(chatId, left.text);
  else storeNewChat(chatId, left);
}

/** Opens a chat, or takes it over as it was left. */
export function openChat(options: OpenChatOptions): ChatSession {
  const { storedId, newId, projectId, saved, queryClient, streamChat } = options;
  const open = findOpenChat(storedId);
  const { isStored = false, local = [] } = open?.chatStore.getState() ?? {};
  if (open && (isStored || local.length > 0)) {
    open.projectId = projectId;
    return open;
  }

  const chatId = storedId ?? findUnsentChat(isAnswering, projectId) ?? newId;
  const staged = createStagedItems(chatId);
  restoreNewChat(chatId, staged, storedId !== undefined);
  const chat: ChatSession = {
    chatId,
    projectId,
    chatStore: createChatStore({
      chatId,
      saved,
      newChat: storedId === undefined ? { projectId, staged } : undefined,
    }),
    streamingStore: createStreamingStore(),
    staged,
    composerLayout: createComposerLayout(),
    messageMenu: createStore(() => ({ target: null })),
    glow: createStore(() => ({ seq: 0, sustain: false })),
    rowStates: createRowStates(),
    queryClient,
    streamChat,
    send: () => void sendPrompt(chat),
    stop: () => {
      chat.haptics?.stopped();
      findAnsweringChat(chatId)?.controller.abort();
      stopVideos(chat, chat.streamingStore.get());
    },
    regenerate: (answer) => void regenerateAnswer(chat, answer),
    edit: (prompt, text, attachments = prompt.attachments ?? []) => void editPrompt(chat, prompt, text, attachments),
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
  keepRecent(chat);
  const stopKeepingStaged = staged.subscribe(({ images, files, chatRef }, before) => {
    const isSame = images === before.images && files === before.files && chatRef === before.chatRef;
    if (!isSame) chatStore.getState().persist();
  });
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
    stopKeepingStaged();
    if (chatStore.getState().isStored) staged.getState().reset();
    chat.messageMenu.setState({ target: null });
    chat.glow.setState({ seq: 0, sustain: false });
    chat.haptics?.cancel();
    const current = useCurrentChat.getState();
    if (current.chatId === chatId) current.clearChatId();
    if (!isGenerating(chatStore.getState())) streamingStore.dispose();
    // At a sign-out the screen closes after all that is the account's has gone.
    if (currentAccount() === owner) keepRecent(chat);
  };
}
