/*
 * Draws the card that stands for a craft in an answer and opens the craft's own screen. The two
 * share `useOpenCraft`: a press stores the craft there and navigates, and the card goes on writing
 * newer versions while its craft is the open one. The screen therefore follows a craft that is
 * still being written without knowing about the message.
 */
import { router } from "expo-router";
import ChevronRight from "lucide-react-native/icons/chevron-right";
import Code from "lucide-react-native/icons/code-xml";
import { useEffect } from "react";
import { Pressable, View } from "react-native";

import { useChatId } from "@/chat/store/chat-provider";
import { ShimmerText } from "@/design/effects/shimmer-text";
import { Icon } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { analytics } from "@/utils/analytics";

import { CRAFT_KINDS } from "./craft-kinds";
import { useOpenCraft, type OpenCraft } from "./open-craft";

/** The card of a craft in an answer, also while the craft is still being written. */
export function CraftCard({ craft, isStreaming, index, messageId }: Omit<OpenCraft, "chatId">) {
  const t = useText();
  const chatId = useChatId();
  // Compares message and place, not the craft itself, which changes as it grows. The result is a
  // boolean, so the card's own writes to the store don't render it again.
  const isOpen = useOpenCraft(({ open }) => open?.messageId === messageId && open.index === index);
  // Passes each change on to the open screen. Cards of other crafts leave the store alone.
  useEffect(() => {
    if (isOpen) useOpenCraft.setState({ open: { chatId, craft, isStreaming, index, messageId } });
  }, [isOpen, chatId, craft, isStreaming, index, messageId]);

  function openCraft() {
    analytics.track({ name: "craft_click" });
    // Set before navigating, so that the screen finds the craft on its first render.
    useOpenCraft.setState({ open: { chatId, craft, isStreaming, index, messageId } });
    router.navigate("/craft");
  }

  return (
    <Pressable
      role="button"
      accessibilityHint={t("chat.craft.opensCraft")}
      className="flex-row items-center gap-3 rounded-2xl border border-border bg-card p-3 active:bg-muted"
      onPress={openCraft}
    >
      <View className="size-11 items-center justify-center rounded-xl bg-muted">
        <Icon icon={Code} className="size-5 text-foreground" />
      </View>
      <View className="flex-1 gap-0.5">
        <Text variant="callout" weight="semibold" tone="default" numberOfLines={2}>
          {craft.title}
        </Text>
        {isStreaming ? (
          <ShimmerText variant="footnote" numberOfLines={1}>
            {t("chat.craft.generating")}
          </ShimmerText>
        ) : (
          <Text variant="footnote" tone="muted" numberOfLines={1}>
            {(craft.type === "application/craft.code" && craft.language) || t(CRAFT_KINDS[craft.type].label)}
          </Text>
        )}
      </View>
      <Icon icon={ChevronRight} className="size-5 text-muted-foreground" />
    </Pressable>
  );
}
