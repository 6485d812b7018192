/*
 * Draws one chat of a project in a list, with its title, a plain preview of the last message and
 * its age. Opening and holding are left to the parent, which gets the id or the whole chat.
 */
import { memo } from "react";

import type { ProjectChat } from "@/api/records";
import { ListRow } from "@/design/lists/list-row";
import type { HoldMenuAnchor } from "@/design/panels/hold-menu";
import { useText } from "@/i18n";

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
  // An empty title falls back to a text for untitled chats, and an empty preview becomes
  // undefined, so no blank detail is passed on.
  return (
    <ListRow
      className="min-h-14"
      title={chat.title || t("project.overview.untitledChat")}
      detail={preview || undefined}
      trailing={formatListTimestamp(chat.updatedAt, t, now)}
      onPress={() => onOpen(chat.id)}
      onHold={(at) => onHold({ chat, ...at })}
    />
  );
});
