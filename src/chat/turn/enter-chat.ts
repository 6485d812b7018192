import { forgetMessages } from "@/api/mutations/cached-chats";

import { useAttachmentStore } from "../staged/attachment-store";
import { useCurrentChat } from "../store/current-chat";
import { holdsThread } from "../tree/saved-thread";
import type { MessageTree } from "../tree/message-tree";
import { editPrompt, regenerateAnswer } from "./answer-again";
import { findAnsweringChat } from "./answering";
import type { ChatSession } from "./chat-session";
import { sendPrompt } from "./send-prompt";

const doNothing = () => {};

function stopAnswer(chat: ChatSession): void {
  chat.haptics?.stopped();
  findAnsweringChat(chat.chatId)?.controller.abort();
}

/** Connects an open chat to its screen. Gives the function that leaves it again; a running answer goes on. */
export function enterChat(chat: ChatSession): () => void {
  const { chatId, chatStore, streamingStore, queryClient } = chat;
  const { setSendHandler, setStopHandler, setRegenerateHandler, setEditHandler } = chatStore.getState();
  const send = () => void sendPrompt(chat);
  setSendHandler(send);
  setStopHandler(() => stopAnswer(chat));
  setRegenerateHandler((answer) => void regenerateAnswer(chat, answer));
  setEditHandler((prompt, text) => void editPrompt(chat, prompt, text));
  useAttachmentStore.getState().reset();

  return () => {
    // While an answer runs, another screen of this chat may have taken over already.
    if (chatStore.getState().sendHandler === send) {
      setSendHandler(doNothing);
      setStopHandler(doNothing);
      setRegenerateHandler(doNothing);
      setEditHandler(doNothing);
    }
    useAttachmentStore.getState().reset();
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
