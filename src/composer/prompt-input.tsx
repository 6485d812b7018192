import { useEffect, type ReactNode, type Ref } from "react";
import { View } from "react-native";
import Animated, { useAnimatedStyle, withTiming } from "react-native-reanimated";

import { useChatColumn } from "@/answer-content/chat-column";
import { useEditingId, useSetChatInput } from "@/chat/store/chat-provider";
import { useConversationContext } from "@/conversation/conversation-context";
import { COMPOSER } from "@/design/theme/chat-sizes";
import { useInert } from "@/platform/interaction/inert";

import { ComposerError } from "./composer-error";
import { ComposerUsageNotice } from "./composer-notice";
import { useVoiceInputEvents } from "./dictation/use-voice-input";
import { stopVoiceInput } from "./dictation/voice-input";
import { FieldLineProbe } from "./prompt-field";
import { PromptFullscreenEditor } from "./prompt-editor";
import { PromptRow } from "./prompt-row";

const FRAME = {
  paddingHorizontal: COMPOSER.marginX,
  paddingBottom: COMPOSER.marginBottom,
  /** Above the sheet of chats, which follows the composer so that the Tab key leads into it. */
  zIndex: 1,
};

type PromptInputProps = {
  ref?: Ref<View>;
  /** Staged photos, at the top of the card. */
  strip?: ReactNode;
  /** Other attachments of the prompt, above its text. */
  accessory?: ReactNode;
  /** At the lower left of the card. Hidden while the user dictates. */
  addButton?: ReactNode;
};

/** The composer: a card over the end of the conversation, with notices above it. */
export function PromptInput({ ref, strip, accessory, addButton }: PromptInputProps) {
  const { promptInputStyle, onPromptInputLayout } = useConversationContext();
  const column = useChatColumn();
  const isEditing = useEditingId() !== null;
  const fade = useAnimatedStyle(() => ({ opacity: withTiming(isEditing ? 0 : 1, { duration: 150 }) }));
  const inert = useInert(isEditing);
  useVoiceInputEvents(useSetChatInput());
  useEffect(() => {
    if (isEditing) stopVoiceInput();
  }, [isEditing]);
  return (
    <Animated.View
      ref={ref}
      className="absolute"
      style={[FRAME, column, promptInputStyle, fade]}
      {...inert}
      pointerEvents={isEditing ? "none" : "box-none"}
      onLayout={onPromptInputLayout}
    >
      <FieldLineProbe />
      <ComposerError />
      <PromptFullscreenEditor />
      <ComposerUsageNotice />
      <View className="bg-card shadow-float" style={{ borderRadius: COMPOSER.radius }}>
        {strip}
        {Boolean(accessory) && <View className="px-2 pt-2">{accessory}</View>}
        <PromptRow addButton={addButton} />
      </View>
    </Animated.View>
  );
}
