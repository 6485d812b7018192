import { memo } from "react";
import { Pressable, View, type GestureResponderEvent } from "react-native";

import type { ProjectChat } from "@/api/records";
import { readLongPress, type HoldMenuAnchor } from "@/design/panels/hold-menu";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { contextMenu } from "@/platform/context-menu";

import { formatListTimestamp } from "../list-age";
import { stripMarkdown } from "../strip-markdown";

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
    <Pressable
      role="button"
      accessibilityHint={t("drawer.longPressHint")}
      className="min-h-14 flex-row items-center gap-3 px-5 py-2.5 active:bg-accent"
      onPress={() => onOpen(chat.id)}
      onLongPress={hold}
      {...contextMenu(hold)}
    >
      <View className="min-w-0 flex-1 gap-0.5">
        <Text variant="body" tone="default" numberOfLines={1}>
          {chat.title || t("project.overview.untitledChat")}
        </Text>
        {preview !== "" && (
          <Text variant="footnote" tone="muted" numberOfLines={1}>
            {preview}
          </Text>
        )}
      </View>
      <Text variant="footnote" tone="muted" className="shrink-0">
        {formatListTimestamp(chat.updatedAt, now)}
      </Text>
    </Pressable>
  );
});
