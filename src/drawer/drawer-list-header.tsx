import type { Href } from "expo-router";
import BookmarkPlus from "lucide-react-native/icons/bookmark-plus";
import Folder from "lucide-react-native/icons/folder";
import Layers from "lucide-react-native/icons/layers";
import { useState } from "react";
import { View } from "react-native";

import type { ChatHistoryItem } from "@/api/records";
import { ListRow } from "@/design/lists/list-row";
import { Icon, type IconGlyph } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";

import { DrawerChatItem, type HeldChat } from "./chat-row";

const PINNED_PREVIEW_COUNT = 5;

type PinnedChatsProps = {
  pinned: readonly ChatHistoryItem[];
  onOpenChat: (chatId: string) => void;
  onLongPressChat: (held: HeldChat) => void;
};

type DrawerListHeaderProps = PinnedChatsProps & { hasFolders: boolean; onNavigate: (address: Href) => void };

/** The links and the pinned chats above the recent chats. */
export function DrawerListHeader({ hasFolders, onNavigate, ...pinnedChats }: DrawerListHeaderProps) {
  const t = useText();
  return (
    <View>
      <ListRow icon={<RowIcon icon={Layers} />} title={t("drawer.projects")} onPress={() => onNavigate("/projects")} />
      <ListRow
        icon={<RowIcon icon={BookmarkPlus} isWide />}
        title={t("drawer.vault")}
        onPress={() => onNavigate("/vault")}
      />
      {hasFolders && (
        <ListRow icon={<RowIcon icon={Folder} />} title={t("drawer.folders")} onPress={() => onNavigate("/folders")} />
      )}
      {pinnedChats.pinned.length > 0 && <PinnedChats {...pinnedChats} />}
      <DrawerSectionHeading text={t("drawer.recents")} />
    </View>
  );
}

function PinnedChats({ pinned, onOpenChat, onLongPressChat }: PinnedChatsProps) {
  const t = useText();
  const [isExpanded, setExpanded] = useState(false);
  return (
    <>
      <DrawerSectionHeading text={t("drawer.pinned")} />
      {(isExpanded ? pinned : pinned.slice(0, PINNED_PREVIEW_COUNT)).map((chat) => (
        <DrawerChatItem key={chat.id} chat={chat} isPinned onOpen={onOpenChat} onLongPress={onLongPressChat} />
      ))}
      {pinned.length > PINNED_PREVIEW_COUNT && (
        <ListRow
          aria-expanded={isExpanded}
          tone="muted"
          title={isExpanded ? t("drawer.showLess") : t("drawer.seeMore")}
          onPress={() => setExpanded(!isExpanded)}
        />
      )}
    </>
  );
}

const RowIcon = ({ icon, isWide = false }: { icon: IconGlyph; isWide?: boolean }) => (
  <View className={isWide ? "scale-x-115" : undefined}>
    <Icon icon={icon} strokeWidth={1.75} className="size-5 text-foreground" />
  </View>
);

const DrawerSectionHeading = ({ text }: { text: string }) => (
  <Text role="heading" variant="footnote" weight="medium" tone="muted" className="mx-5 mt-5 mb-1.5">
    {text}
  </Text>
);
