import MessageSquare from "lucide-react-native/icons/message-square";
import X from "lucide-react-native/icons/x";
import { Pressable, View } from "react-native";

import { truncateChatLabel, type ChatRef } from "@/chat/refs/chat-refs";
import { IconButton } from "@/design/controls/icon-button";
import { cn } from "@/design/text/cn";
import { Icon } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";

type ChatRefChipProps = {
  chatRef: ChatRef;
  /** Opens the chat. */
  onPress?: () => void;
  onRemove?: () => void;
};

/** A chat that a prompt refers to. */
export function ChatRefChip({ chatRef, onPress, onRemove }: ChatRefChipProps) {
  const t = useText();
  const name = chatRef.label || t("chat.refSheet.untitled");
  const look = "max-w-full flex-row items-center gap-1.5 rounded-full py-1.5 pl-3";
  const content = (
    <>
      <Icon icon={MessageSquare} className="size-3.5 shrink-0 text-muted-foreground" />
      <Text variant="footnote" tone="default" numberOfLines={1} className="shrink">
        {truncateChatLabel(name)}
      </Text>
    </>
  );

  if (onPress) {
    return (
      <Pressable
        role="link"
        aria-label={t("chat.open", { name })}
        onPress={onPress}
        hitSlop={6}
        className={cn(look, "bg-user-bubble pr-3 active:opacity-70")}
      >
        {content}
      </Pressable>
    );
  }
  return (
    <View className={cn(look, "self-start border border-border bg-background", onRemove ? "pr-1.5" : "pr-3")}>
      <View accessible aria-label={name} className="shrink flex-row items-center gap-1.5">
        {content}
      </View>
      {onRemove && (
        <IconButton
          icon={X}
          label={t("chat.remove", { name })}
          variant="remove"
          size="xs"
          hitSlop={8}
          className="size-4.5 shrink-0"
          onPress={onRemove}
        />
      )}
    </View>
  );
}
