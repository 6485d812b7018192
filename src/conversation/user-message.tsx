import { router } from "expo-router";
import { useState, type ReactNode } from "react";
import { View } from "react-native";
import Animated from "react-native-reanimated";

import { ChatRefChip } from "./chat-ref-chip";
import { splitChatRefs } from "@/chat/refs/chat-refs";
import { useChatGeneration, useEditingId, useSetEditingId } from "@/chat/store/chat-provider";
import { ROOT_ID, type ThreadMessage } from "@/chat/tree/message-tree";
import { Text } from "@/design/text/text";
import { useReducedMotion } from "@/design/theme/reduced-motion";

import { EditComposer } from "./edit-composer";
import { MessageBubbleMenu } from "./message-bubble-menu";
import { FIRST_PROMPT_ENTRANCE, isRecent, PROMPT_ENTRANCE } from "./prompt-entrance";

export type UserMessageProps = {
  message: ThreadMessage;
  /** The prompt's text with its references to chats. */
  text: string;
  /** The prompt's pictures and files. */
  attachments?: ReactNode;
};

/** A prompt: what was attached, the chats it refers to, and its text. */
export function UserMessage({ message, text, attachments }: UserMessageProps) {
  const [isNew] = useState(() => isRecent(message.timestamp));
  const isStill = useReducedMotion();
  const isEditing = useEditingId() === message.id;
  const isGenerating = useChatGeneration();
  const setEditingId = useSetEditingId();
  const { refs, text: words } = splitChatRefs(text);
  if (isEditing) return <EditComposer message={message} refs={refs} text={words} />;

  const entrance = message.parentId === ROOT_ID ? FIRST_PROMPT_ENTRANCE : PROMPT_ENTRANCE;
  const edit = isGenerating ? undefined : () => setEditingId(message.id);
  return (
    <Animated.View
      style={isNew && !isStill ? entrance : undefined}
      className="mb-4 max-w-[80%] items-end gap-1.5 self-end"
    >
      {attachments}
      {refs.map((chatRef) => (
        <ChatRefChip
          key={chatRef.id}
          chatRef={chatRef}
          onPress={() => router.replace({ pathname: "/", params: { chatId: chatRef.id } })}
        />
      ))}
      {words !== "" && (
        <MessageBubbleMenu text={words} onEdit={edit}>
          <View className="rounded-[22px] bg-user-bubble px-4 py-2.5">
            <Text variant="body" tone="default">
              {words}
            </Text>
          </View>
        </MessageBubbleMenu>
      )}
    </Animated.View>
  );
}
