import Pin from "lucide-react-native/icons/pin";
import { memo } from "react";
import { Pressable, type GestureResponderEvent } from "react-native";

import type { ChatHistoryItem } from "@/api/records";
import { useCurrentChat } from "@/chat/store/current-chat";
import { readLongPress, type HoldMenuAnchor } from "@/design/panels/hold-menu";
import { cn } from "@/design/text/cn";
import { Icon } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { contextMenu } from "@/platform/context-menu";

import { DRAWER_ROW } from "./drawer-row";

/** What a chat's row stands for. */
export type DrawerChatTarget = {
  chat: ChatHistoryItem;
  /** The folder that the row is shown in. */
  folderId: string | null;
  isPinned: boolean;
};

export type HeldChat = DrawerChatTarget & HoldMenuAnchor;

type DrawerChatItemProps = DrawerChatTarget & {
  /** Stands below its folder. */
  nested?: boolean;
  onOpen: (chatId: string) => void;
  onLongPress: (held: HeldChat) => void;
};

export const DrawerChatItem = memo(function DrawerChatItem({
  chat,
  folderId,
  isPinned,
  nested = false,
  onOpen,
  onLongPress,
}: DrawerChatItemProps) {
  const t = useText();
  const isCurrent = useCurrentChat(({ chatId }) => chatId === chat.id);
  const hold = (event: GestureResponderEvent) => onLongPress({ chat, folderId, isPinned, ...readLongPress(event) });
  return (
    <Pressable
      role="button"
      accessibilityHint={t("drawer.longPressHint")}
      aria-selected={isCurrent}
      className={cn(DRAWER_ROW, "gap-2 pr-4 active:bg-accent", nested ? "pl-12" : "pl-4", isCurrent && "bg-muted")}
      onPress={() => onOpen(chat.id)}
      onLongPress={hold}
      {...contextMenu(hold)}
    >
      <Text
        variant="body"
        tone="default"
        weight={isCurrent ? "medium" : "regular"}
        numberOfLines={1}
        className="flex-1"
      >
        {chat.title}
      </Text>
      {isPinned && <Icon icon={Pin} strokeWidth={1.75} className="size-4 text-muted-foreground" />}
    </Pressable>
  );
});
