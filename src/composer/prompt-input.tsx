import Maximize2 from "lucide-react-native/icons/maximize-2";
import type { ReactNode } from "react";
import { Pressable, View } from "react-native";
import Animated, { useAnimatedStyle, withTiming } from "react-native-reanimated";

import { describeError } from "@/api/errors";
import { useChatError, useEditingId } from "@/chat/store/chat-provider";
import { useComposerLayout } from "@/chat/surface/composer-layout";
import { useConversationContext } from "@/chat/surface/conversation-context";
import { useComposerColors } from "@/design/theme/composer-colors";
import { useText } from "@/i18n";

import { BUTTON, BUTTON_GAP, CARD_PADDING, CARD_RADIUS, widthOfButtons } from "./composer-geometry";
import { ComposerNotice } from "./composer-notice";
import { ComposerUsageNotice } from "./composer-usage-notice";
import { FieldLineProbe } from "./field-line-probe";
import { PromptEditor } from "./prompt-editor";
import { PromptField } from "./prompt-field";
import { ComposerSendButton } from "./send-button";

function ExpandButton() {
  const t = useText();
  const colors = useComposerColors();
  const openEditor = useComposerLayout((layout) => layout.openEditor);
  return (
    <Pressable
      className="items-center justify-center"
      style={{ width: BUTTON, height: BUTTON, borderRadius: BUTTON / 2, backgroundColor: colors.chipSurface }}
      android_ripple={{ radius: BUTTON / 2, borderless: true }}
      accessibilityRole="button"
      accessibilityLabel={t("composer.editPromptFullScreen")}
      onPress={openEditor}
    >
      <Maximize2 size={18} color={colors.text} strokeWidth={colors.iconStroke} />
    </Pressable>
  );
}

/** The text and its buttons: beside each other while the text fits on one line, then the text above them. */
function PromptRow() {
  const isExpanded = useComposerLayout((layout) => layout.isExpanded);
  const isOverflowing = useComposerLayout((layout) => layout.isOverflowing);
  const trailing = isOverflowing ? 2 : 1;
  const corner = { bottom: CARD_PADDING.y, gap: BUTTON_GAP };
  return (
    <View style={{ paddingHorizontal: CARD_PADDING.x, paddingVertical: CARD_PADDING.y }}>
      <View
        className="justify-center"
        style={
          isExpanded
            ? { paddingBottom: BUTTON + BUTTON_GAP }
            : { minHeight: BUTTON, paddingRight: widthOfButtons(trailing) + BUTTON_GAP }
        }
      >
        <PromptField />
      </View>
      <View className="absolute flex-row items-center" style={{ ...corner, right: CARD_PADDING.x }}>
        {isOverflowing && <ExpandButton />}
        <ComposerSendButton />
      </View>
    </View>
  );
}

/** The composer: a card that floats over the end of the conversation, with its notices above it. */
export function PromptInput({ accessory }: { accessory?: ReactNode }) {
  const colors = useComposerColors();
  const { promptInputStyle, onPromptInputLayout } = useConversationContext();
  const isEditing = useEditingId() !== null;
  const error = useChatError();
  const fade = useAnimatedStyle(() => ({ opacity: withTiming(isEditing ? 0 : 1, { duration: 150 }) }));
  return (
    <Animated.View
      className="absolute w-full max-w-[768px] self-center px-4 pb-3"
      style={[promptInputStyle, fade]}
      pointerEvents={isEditing ? "none" : "box-none"}
      onLayout={onPromptInputLayout}
    >
      <FieldLineProbe />
      {error !== null && <ComposerNotice title={describeError(error)} tone="critical" />}
      <PromptEditor />
      <ComposerUsageNotice />
      <View className="shadow-float" style={{ borderRadius: CARD_RADIUS, backgroundColor: colors.cardSurface }}>
        {accessory !== undefined && <View className="px-2 pt-2">{accessory}</View>}
        <PromptRow />
      </View>
    </Animated.View>
  );
}
