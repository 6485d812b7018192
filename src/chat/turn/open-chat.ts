import { focusManager } from "@tanstack/react-query";
import { createStore } from "zustand/vanilla";

import { UPLOAD_LIMITS } from "@/api/attachments";
import { useModel } from "@/models/model-store";
import { resetOnSignOut } from "@/utils/stores";

import { createComposerLayout } from "../composer/composer-layout";
import { createStreamingStore } from "../live/streaming-store";
import { createStagedItems } from "../staged/staged-items";
import { createChatStore, isGenerating } from "../store/chat-store";
import { useCurrentChat } from "../store/current-chat";
import { loadDraft, storeDraft } from "../store/drafts";
import { createRowStates } from "../store/row-states";
import { copyUnsent, findUnsentChat } from "../store/new-chats";
import { storeUnsaved, NOTHING_UNSAVED } from "../store/unsaved-exchanges";
import type { MessageTree } from "../tree/message-tree";
import { findAnsweringChat } from "./answering";
import type { ChatSession } from "./chat-session";
import { stopVideos } from "./video-consents";
import { refreshBeforePrompt } from "./refresh-chat";
import { editPrompt, regenerateAnswer, sendPrompt } from "./send-prompt";

const MAX_RECENT_CHATS = 5;

/** The chats that were opened or left last, the latest at the end. They open again as the user has left them. */
const recentChats = new Map<string, ChatSession>();
resetOnSignOut(() => recentChats.clear());

function keepRecent(chat: ChatSession): void {
  recentChats.delete(chat.chatId);
  recentChats.set(chat.chatId, chat);
  const [oldest] = recentChats.keys();
  if (recentChats.size > MAX_RECENT_CHATS && oldest !== undefined) recentChats.delete(oldest);
}

/**
 * Call it before a chat is deleted: if its answer went on, the server would store the chat again. Returns whether the
 * chat must still be deleted on the server.
 */
export function abortAnswer(chatId: string): boolean {
  const answering = findAnsweringChat(chatId);
  const chat = findOpenChat(chatId)?.chatStore.getState();
  answering?.controller.abort();
  if (chat?.isSaved !== false) return true;
  forgetChat(chatId);
  return answering !== undefined;
}

/** Removes everything that the device has stored of a deleted chat. */
export function forgetChat(chatId: string): void {
  findOpenChat(chatId)?.chatStore.getState().stopStoring();
  findAnsweringChat(chatId)?.controller.abort();
  recentChats.delete(chatId);
  storeDraft(chatId, undefined);
  storeUnsaved(chatId, NOTHING_UNSAVED);
}

type OpenChatOptions = {
  /** The id of a chat that the server has. Undefined for a new chat. */
  savedId?: string;
  /** The id for a new chat. */
  newId: string;
  /** The server's copy of the chat, if it is loaded. */
  saved?: MessageTree;
} & Pick<ChatSession, "queryClient" | "streamChat" | "projectId">;

/** The session of a chat whose answer is being generated, or which was opened recently. */
export const findOpenChat = (chatId: string | undefined): ChatSession | undefined =>
  findAnsweringChat(chatId)?.chat ?? recentChats.get(chatId ?? "");

const isAnswering = (chatId: string) => findAnsweringChat(chatId) !== undefined;

/** Returns the id of the chat that a new one continues, or `newId`. */
function continueUnsentChat(newId: string, projectId?: string): string {
  const unsentId = findUnsentChat(isAnswering, projectId);
  if (!unsentId) return newId;
  // Nothing has been sent from it, and its uploads may still be running.
  if (findOpenChat(unsentId)?.chatStore.getState().messages.length === 0) return unsentId;
  // The server may have received prompts unnoticed, also from another tab. They stay in their chat then, and what is sent
  // now can't hide them.
  copyUnsent(unsentId, newId);
  forgetChat(unsentId);
  return newId;
}

/** Returns the session of a chat: the one that is still open, or a new one. */
export function openChat(options: OpenChatOptions): ChatSession {
  const { savedId, newId, projectId, saved, queryClient, streamChat } = options;
  const chatId = savedId ?? continueUnsentChat(newId, projectId);
  const open = findOpenChat(chatId);
  if (open) {
    open.projectId = projectId;
    return open;
  }

  const staged = createStagedItems(chatId);
  const draft = loadDraft(chatId);
  if (draft) staged.getState().putBack(draft.attachments, draft.chatRef);
  const chat: ChatSession = {
    chatId,
    projectId,
    chatStore: createChatStore({
      chatId,
      staged,
      saved,
      newChat: savedId === undefined ? { projectId } : undefined,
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
  chat.chatStore.subscribe(({ input, isSaved }, before) => {
    if (isSaved && input && input !== before.input) refreshBeforePrompt(chat);
  });
  return chat;
}

/** Call it when a screen shows the chat. Returns the function to call when it closes; a running answer goes on. */
export function enterChat(chat: ChatSession): () => void {
  const { chatId, chatStore, streamingStore, staged } = chat;
  keepRecent(chat);
  // An upload may have ended while no screen showed the chat.
  chatStore.getState().persist();
  const unsubscribeStaged = staged.subscribe(({ images, files, chatRef }, before) => {
    const isSame = images === before.images && files === before.files && chatRef === before.chatRef;
    if (!isSame) chatStore.getState().persist();
  });
  const unsubscribeModels = useModel.subscribe(({ selectedMediaModel: chosen }, { selectedMediaModel: before }) => {
    if (chosen !== before && chosen?.kind === "video") staged.getState().keepFirstImages(UPLOAD_LIMITS.imagesForVideo);
  });

  // While the app was in the background, the user may have continued the chat on another device, and the server may have
  // completed an answer whose connection was lost.
  const unsubscribeFocus = focusManager.subscribe((isFocused) => {
    chat.refresh = undefined;
    const { input, local, isSaved } = chatStore.getState();
    const hasFailed = local.some(({ delivery }) => delivery === "detached");
    if (isFocused && (input || hasFailed || !isSaved)) refreshBeforePrompt(chat);
  });

  return () => {
    unsubscribeModels();
    unsubscribeFocus();
    unsubscribeStaged();
    chat.messageMenu.setState({ target: null });
    chat.glow.setState({ seq: 0, sustain: false });
    chat.haptics?.cancel();
    const current = useCurrentChat.getState();
    if (current.chatId === chatId) current.clearChatId();
    if (!isGenerating(chatStore.getState())) streamingStore.dispose();
    // Not if the chat was deleted or its user signed out.
    if (recentChats.get(chatId) === chat) keepRecent(chat);
  };
}
