/*
 * Puts the real conversation views around a fake chat. Prompts are drawn from the text of their
 * message; answers go through `AnswerRow`, which chooses between the stream and the stored parts.
 * A plain box takes the place of the prompt input.
 */
import { useSyncExternalStore } from "react";
import { Text, View } from "react-native";
import Animated from "react-native-reanimated";

import { useChatColumn } from "@/answer-content/chat-column";
import { getTextFromParts } from "@/chat/parts/message-part";
import { ChatProvider } from "@/chat/store/chat-provider";
import { isAnswering } from "@/chat/tree/message-tree";

import { AssistantMessage } from "../assistant-message";
import { ChatSkeleton } from "../chat-skeleton";
import { Conversation } from "../conversation";
import { useConversationContext } from "../conversation-context";
import { ConversationScrollButton } from "../list/scroll-button";
import { Message } from "../message";
import type { ThreadRow } from "../rows/thread-rows";
import { UserMessage } from "../user-message";
import type { FakeChat, FakeStream } from "./fake-chat";

/**
 * While its message is being answered, a row draws the parts of the stream; afterwards it draws
 * those stored in the message. Of three rows, 0 and 1 continue and row 2 ends the answer, so only
 * that one gets the space below.
 */
function AnswerRow({ row, stream }: { row: ThreadRow; stream: FakeStream }) {
  const live = useSyncExternalStore(stream.subscribe, stream.get);
  return (
    <Message continues={row.index < row.rowCount - 1}>
      <AssistantMessage
        message={row.message}
        index={row.index}
        rowCount={row.rowCount}
        parts={isAnswering(row.message) ? live : row.message.parts}
      />
    </Message>
  );
}

/**
 * Takes its style from the conversation context and reports its layout back there, so the
 * conversation can take account of its height.
 */
function ComposerSample() {
  const { promptInputStyle, onPromptInputLayout } = useConversationContext();
  const column = useChatColumn();
  return (
    <Animated.View className="absolute px-4 pb-3" style={[column, promptInputStyle]} onLayout={onPromptInputLayout}>
      <View className="h-[62px] rounded-[30px] bg-card shadow-float" />
    </Animated.View>
  );
}

/** The conversation as the chat screen shows it, with a chat that needs no server. */
export function SampleConversation({ chat }: { chat: FakeChat }) {
  // `liveParts` and the answer rows must get the same stream, or the list and its rows would go by
  // different parts.
  return (
    <ChatProvider chat={chat.session}>
      <Conversation
        emptyState={<Text className="text-center text-title-1 text-foreground">Morning!</Text>}
        placeholder={<ChatSkeleton />}
        liveParts={chat.stream}
        renderMessage={(row) =>
          row.message.role === "user" ? (
            <UserMessage message={row.message} text={getTextFromParts(row.message.parts)} />
          ) : (
            <AnswerRow row={row} stream={chat.stream} />
          )
        }
      >
        <ConversationScrollButton />
        <ComposerSample />
      </Conversation>
    </ChatProvider>
  );
}
