import { memo } from "react";
import type { GestureResponderEvent } from "react-native";

import type { ProjectChat } from "@/api/records";
import { ListRow } from "@/design/lists/list-row";
import { readLongPress, type HoldMenuAnchor } from "@/design/panels/hold-menu";
import { useText } from "@/i18n";
import { contextMenu } from "@/platform/context-menu";

import { formatListTimestamp, stripMarkdown } from "../list-texts";

export type HeldProjectChat = HoldMenuAnchor & { chat: ProjectChat };

type ProjectChatRowProps = {
  chat: ProjectChat;
  now: number;
  onOpen: (chatId: string) => void;
  onHold: (held: HeldProjectChat) => void;
};

export const ProjectChatRow = memo(function ProjectChatRow({ chat, now, onOpen, onHold }: ProjectChatRowProps) {
  const t = useText();
  const preview = stripMarkdown(chat.lastMessageContent);
  const hold = (event: GestureResponderEvent) => onHold({ chat, ...readLongPress(event) });
  return (
    <ListRow
      className="min-h-14"
      title={chat.title || t("project.overview.untitledChat")}
      detail={preview || undefined}
      trailing={formatListTimestamp(chat.updatedAt, t, now)}
      accessibilityHint={t("drawer.longPressHint")}
      onPress={() => onOpen(chat.id)}
      onLongPress={hold}
      {...contextMenu(hold)}
    />
  );
});
