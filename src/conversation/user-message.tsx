/*
 * Draws a prompt of the user at the end side of the conversation, or the composer in its place
 * while that prompt is edited. The text is first split into its chat references, which become
 * chips, and the rest, which gets a bubble with a menu. Whether the prompt enters with an
 * animation is decided when it mounts, and an edit revokes it.
 */
import { router } from "expo-router";
import { useState, type ReactNode } from "react";
import { View } from "react-native";
import Animated, { type CSSAnimationProperties } from "react-native-reanimated";

import { splitChatRefs } from "@/chat/refs/chat-refs";
import { useChatGeneration, useEditingId, useIsWritable, useSetEditing } from "@/chat/store/chat-provider";
import { ROOT_ID, type ThreadMessage } from "@/chat/tree/message-tree";
import { Text } from "@/design/text/text";
import { CSS_EASE_OUT, CSS_EASE_OUT_EXPO } from "@/design/theme/motion";
import { useReducedMotion } from "@/design/theme/reduced-motion";

import { ChatRefChip } from "./chat-ref-chip";
import { EditComposer } from "./edit-composer";
import { MessageBubbleMenu } from "./message-menu";

/**
 * In milliseconds. A timestamp ahead of this device's clock gives a negative age, which also
 * counts as recent.
 */
const RECENT_MS = 1500;

/** Only a prompt that was just sent appears with an animation, not those of a chat that is opened. */
const isRecent = (timestamp: number): boolean => Date.now() - timestamp < RECENT_MS;

/**
 * Rises past its place and settles: at 62%, about 347 of the 560 ms, it is 3 above it and 1.2% too
 * large. The "backwards" fill applies the first keyframe during the delay of 110 ms; without it
 * the prompt would show at full opacity before it enters.
 */
const FIRST_PROMPT_ENTRANCE = {
  animationName: {
    "0%": {
      opacity: 0,
      transform: [{ translateY: 26 }, { scale: 0.94 }],
      animationTimingFunction: CSS_EASE_OUT_EXPO,
    },
    "62%": { opacity: 1, transform: [{ translateY: -3 }, { scale: 1.012 }], animationTimingFunction: "ease-out" },
    "100%": { opacity: 1, transform: [{ translateY: 0 }, { scale: 1 }] },
  },
  animationDuration: 560,
  animationDelay: 110,
  animationFillMode: "backwards",
} satisfies CSSAnimationProperties;

/**
 * Shorter and without a delay or overshoot, for prompts further down the conversation.
 */
const PROMPT_ENTRANCE = {
  animationName: {
    from: { opacity: 0, transform: [{ translateY: 22 }, { scale: 1.02 }] },
    to: { opacity: 1, transform: [{ translateY: 0 }, { scale: 1 }] },
  },
  animationDuration: 260,
  animationTimingFunction: CSS_EASE_OUT,
  animationFillMode: "backwards",
} satisfies CSSAnimationProperties;

export type UserMessageProps = {
  message: ThreadMessage;
  /** The prompt's text with its references to chats. */
  text: string;
  /** The prompt's pictures and files. */
  attachments?: ReactNode;
};

/** A prompt: its attachments, the chats that it refers to, and its text. */
export function UserMessage({ message, text, attachments }: UserMessageProps) {
  // The initialiser runs only on mount, so a prompt doesn't lose its entrance halfway because a
  // later render finds it older than the limit.
  const [isNew, setNew] = useState(() => isRecent(message.timestamp));
  const isStill = useReducedMotion();
  const isEditing = useEditingId() === message.id;
  // Else the end of an edit would play the entrance again.
  if (isEditing && isNew) setNew(false);
  const isGenerating = useChatGeneration();
  const isWritable = useIsWritable();
  const setEditing = useSetEditing();
  // Both branches below use the split: the composer gets the references apart from the text, just
  // as the chips and the bubble do.
  const { refs, text: textWithoutRefs } = splitChatRefs(text);
  // This return must stay below the hooks, since React needs the same hooks to run in each render.
  if (isEditing) return <EditComposer message={message} refs={refs} text={textWithoutRefs} />;

  // A prompt directly under the root opens the conversation and gets the longer entrance.
  const entrance = message.parentId === ROOT_ID ? FIRST_PROMPT_ENTRANCE : PROMPT_ENTRANCE;
  // Undefined while an answer is generated or the chat isn't writable, so the menu gets no edit
  // action then.
  const edit = isGenerating || !isWritable ? undefined : () => setEditing({ messageId: message.id });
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
      {textWithoutRefs !== "" && (
        <MessageBubbleMenu text={textWithoutRefs} onEdit={edit}>
          <View className="rounded-[22px] bg-user-bubble px-4 py-2.5">
            <Text variant="body" tone="default">
              {textWithoutRefs}
            </Text>
          </View>
        </MessageBubbleMenu>
      )}
    </Animated.View>
  );
}
