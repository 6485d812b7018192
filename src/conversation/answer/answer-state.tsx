import TriangleAlert from "lucide-react-native/icons/triangle-alert";
import { useEffect } from "react";
import { View } from "react-native";
import Animated, { type CSSAnimationProperties } from "react-native-reanimated";

import {
  useChatGeneration,
  useChatMessages,
  useChatSession,
  useEditingId,
  useIsWritable,
  useSetEditing,
} from "@/chat/store/chat-provider";
import { hasContent, ROOT_ID, type ThreadMessage } from "@/chat/tree/message-tree";
import { Button } from "@/design/controls/button";
import { DotMatrix } from "@/design/effects/dot-matrix";
import { Icon } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { useThemeColor } from "@/design/theme/colors";
import { useText } from "@/i18n";
import { announce } from "@/platform/interaction/announce";
import { analytics } from "@/utils/analytics";

import { ThinkingText } from "./thinking-text";

const FADE_IN = {
  animationName: { from: { opacity: 0 } },
  animationDuration: 160,
} satisfies CSSAnimationProperties;

/** Shown until the first part of an answer arrives. */
export function ResponseLoadingSkeleton() {
  const t = useText();
  const tint = useThemeColor("foreground");
  return (
    <Animated.View
      style={FADE_IN}
      className="flex-row items-center gap-2 py-1"
      role="progressbar"
      aria-label={t("chat.assistant.zephalThinking")}
    >
      <DotMatrix size={18} tint={tint} />
      <ThinkingText variant="footnote">{t("chat.assistant.thinking")}</ThinkingText>
    </Animated.View>
  );
}

type AssistantErrorProps = {
  message: ThreadMessage;
  /** It has just happened, so that screen readers say it. They don't when the chat is opened again. */
  isNew: boolean;
};

/** Offers to try again when an answer is missing or incomplete, and says why if something has failed. */
export function AssistantError({ message, isNew }: AssistantErrorProps) {
  const t = useText();
  const { regenerate } = useChatSession();
  const isGenerating = useChatGeneration();
  const isWritable = useIsWritable();
  const setEditing = useSetEditing();
  const editingId = useEditingId();
  const promptId = message.parentId ?? ROOT_ID;
  const hasAttachments = useChatMessages().some(
    ({ id, attachments = [] }) => id === promptId && attachments.length > 0,
  );
  const { error, usage } = message;
  // Only complete answers have a usage. Without it, an empty one was stopped, or another device still waits for it.
  const hasFailed = usage !== undefined || hasContent(message);
  const reason = error ? error.message : hasFailed ? t("chat.assistant.couldNotAnswer") : undefined;
  useEffect(() => {
    if (isNew && reason) announce(reason);
  }, [isNew, reason]);

  function tryAgain() {
    analytics.track({ name: "regenerate" });
    regenerate(message);
  }

  function edit() {
    analytics.track({ name: "edit_user_message" });
    setEditing({ messageId: promptId });
  }

  const buttons = isWritable && (
    <View className="flex-row gap-2">
      <Button label={t("common.tryAgain")} variant="secondary" size="sm" disabled={isGenerating} onPress={tryAgain} />
      {hasAttachments && editingId !== promptId && (
        // The attachment may cause the failure, and a prompt without text has no bubble with a menu to edit it.
        <Button label={t("common.edit")} variant="ghost" size="sm" disabled={isGenerating} onPress={edit} />
      )}
    </View>
  );
  if (!reason) return buttons;
  return (
    <View className="gap-3 rounded-2xl border border-border bg-card p-4">
      <View className="flex-row gap-2.5">
        <Icon icon={TriangleAlert} className="mt-0.5 size-4 text-muted-foreground" />
        <Text variant="subhead" tone="default" className="flex-1">
          {reason}
        </Text>
      </View>
      {buttons}
    </View>
  );
}
