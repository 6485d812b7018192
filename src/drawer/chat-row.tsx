import Pin from "lucide-react-native/icons/pin";
import { memo } from "react";

import type { ChatHistoryItem } from "@/api/records";
import { useCurrentChat } from "@/chat/store/current-chat";
import { ListRow } from "@/design/lists/list-row";
import type { HoldMenuAnchor } from "@/design/panels/hold-menu";
import { Icon } from "@/design/text/icon";
import { useText } from "@/i18n";

/** A chat as a row of the drawer or of the folders shows it. */
export type DrawerChatTarget = {
  chat: ChatHistoryItem;
  /** The folder that the row is shown in, if any. */
  folderId?: string;
  isPinned: boolean;
};

export type HeldChat = DrawerChatTarget & HoldMenuAnchor;

type DrawerChatItemProps = DrawerChatTarget & {
  /** Indents the row, for a chat listed under its folder. */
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
  return (
    <ListRow
      title={chat.title || t("drawer.chats.untitled")}
      trailing={isPinned && <Icon icon={Pin} strokeWidth={1.75} className="size-4 text-muted-foreground" />}
      isCurrent={isCurrent}
      className={nested ? "pl-11" : undefined}
      onPress={() => onOpen(chat.id)}
      onHold={(at) => onLongPress({ chat, folderId, isPinned, ...at })}
    />
  );
});
