import { useQueryClient } from "@tanstack/react-query";
import { useFocusEffect, useIsFocused } from "expo-router";
import { useCallback, useEffect, useState, type ReactNode } from "react";
import { useStore } from "zustand";

import { createStreamChat } from "@/api/chats";
import { ChatProvider } from "@/chat/store/chat-provider";
import { useCurrentChat } from "@/chat/store/current-chat";
import type { MessageTree } from "@/chat/tree/message-tree";
import { enterChat, openChat } from "@/chat/turn/open-chat";
import { ChatGreeting } from "@/composer/chat-greeting";
import { ChatRefSheet } from "@/composer/chat-refs/chat-ref-sheet";
import { useIsDictating } from "@/composer/dictation/use-voice-input";
import { ChatSkeleton } from "@/conversation/chat-skeleton";
import { Conversation } from "@/conversation/conversation";
import { ConversationScrollButton } from "@/conversation/list/scroll-button";
import type { ThreadRow } from "@/conversation/rows/thread-rows";
import { useBackPress } from "@/platform/interaction/back-press";
import { randomUUID } from "@/platform/device/random-uuid";

import { AssistantRow } from "./assistant-row";
import { ChatComposer } from "./chat-composer";
import { EmptyChatLight } from "./empty-chat-light";
import { UserRow } from "./user-row";

type ZephalChatProps = {
  /** None for a new chat. */
  chatId?: string;
  /** The messages that the server has, once they are loaded. */
  saved?: MessageTree;
  projectId?: string;
  /** Shown instead of the composer where the user can't write. */
  readOnlyFooter?: ReactNode;
};

/**
 * One chat on screen. It keeps the chat that it was mounted with, so each needs a `key` of its own.
 *
 * It opens once the chat before has ended its dictation, by closing: a new chat may take over what was heard there.
 */
export function ZephalChat(props: ZephalChatProps) {
  const isDictating = useIsDictating();
  const [isOpen, setOpen] = useState(!isDictating);
  if (!isDictating && !isOpen) setOpen(true);
  return isOpen && <OpenChat {...props} />;
}

function OpenChat({ chatId, saved, projectId, readOnlyFooter }: ZephalChatProps) {
  const queryClient = useQueryClient();
  const [chat] = useState(() =>
    openChat({
      savedId: chatId,
      newId: randomUUID(),
      projectId,
      saved,
      queryClient,
      streamChat: createStreamChat(queryClient),
    }),
  );
  const { chatStore, streamingStore } = chat;

  useEffect(() => enterChat(chat), [chat]);
  useEffect(() => {
    if (saved) chatStore.getState().mergeSaved(saved);
  }, [chatStore, saved]);

  const isEditing = useStore(chatStore, ({ editing }) => editing !== null);
  useBackPress(useIsFocused() && isEditing, () => chatStore.getState().setEditing(null));

  // A new chat becomes the current one with its first prompt. Set at each focus, since another chat may have been
  // opened above this one.
  const hasBegun = useStore(chatStore, ({ messages }) => chatId !== undefined || messages.length > 0);
  useFocusEffect(
    useCallback(() => {
      const { setChatId, clearChatId } = useCurrentChat.getState();
      if (hasBegun) setChatId(chat.chatId);
      else clearChatId();
    }, [chat, hasBegun]),
  );

  const renderMessage = ({ message, index, rowCount }: ThreadRow) =>
    message.role === "user" ? (
      <UserRow message={message} />
    ) : (
      <AssistantRow message={message} index={index} rowCount={rowCount} streamingStore={streamingStore} />
    );

  return (
    <ChatProvider chat={chat} isWritable={!readOnlyFooter}>
      <Conversation
        liveParts={streamingStore}
        renderMessage={renderMessage}
        emptyState={<ChatGreeting />}
        placeholder={chatId !== undefined && <ChatSkeleton />}
      >
        <EmptyChatLight glow={chat.glow} />
        <ConversationScrollButton />
        {readOnlyFooter ?? <ChatComposer />}
        <ChatRefSheet />
      </Conversation>
    </ChatProvider>
  );
}
