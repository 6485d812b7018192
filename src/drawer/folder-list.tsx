import Folder from "lucide-react-native/icons/folder";
import FolderOpen from "lucide-react-native/icons/folder-open";

import type { ChatFolder } from "@/api/records";
import { useDrawer } from "@/design/panels/drawer-state";
import { ListRow } from "@/design/lists/list-row";
import type { HoldMenuAnchor } from "@/design/panels/hold-menu";
import { Icon } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";

import { DrawerChatItem, type HeldChat } from "./chat-row";

export type HeldFolder = ChatFolder & HoldMenuAnchor;

type DrawerFolderListProps = {
  folders: readonly ChatFolder[];
  pinnedIds: ReadonlySet<string>;
  onOpenChat: (chatId: string) => void;
  onLongPressChat: (held: HeldChat) => void;
  onLongPressFolder: (held: HeldFolder) => void;
};

/** The folders. The one that is open shows its chats. */
export function DrawerFolderList({ folders, onLongPressFolder, ...chatProps }: DrawerFolderListProps) {
  const openFolderId = useDrawer((drawer) => drawer.openFolderId);
  const toggleFolder = useDrawer((drawer) => drawer.toggleFolder);
  return folders.map((folder) => {
    const isExpanded = folder.id === openFolderId;
    return [
      <DrawerFolderItem
        key={folder.id}
        folder={folder}
        isExpanded={isExpanded}
        onToggle={toggleFolder}
        onLongPress={onLongPressFolder}
      />,
      isExpanded && <FolderChats key={`chats of ${folder.id}`} folder={folder} {...chatProps} />,
    ];
  });
}

type DrawerFolderItemProps = {
  folder: ChatFolder;
  isExpanded: boolean;
  onToggle: (folderId: string) => void;
  onLongPress: (held: HeldFolder) => void;
};

function DrawerFolderItem({ folder, isExpanded, onToggle, onLongPress }: DrawerFolderItemProps) {
  return (
    <ListRow
      icon={<Icon icon={isExpanded ? FolderOpen : Folder} strokeWidth={1.75} className="size-5 text-foreground" />}
      title={folder.name}
      trailing={String(folder.chats?.length ?? 0)}
      aria-expanded={isExpanded}
      onPress={() => onToggle(folder.id)}
      onHold={(at) => onLongPress({ ...folder, ...at })}
    />
  );
}

type FolderChatsProps = Omit<DrawerFolderListProps, "folders" | "onLongPressFolder"> & { folder: ChatFolder };

function FolderChats({ folder: { id, chats = [] }, pinnedIds, onOpenChat, onLongPressChat }: FolderChatsProps) {
  const t = useText();
  if (chats.length === 0) {
    return (
      <Text variant="body" tone="muted" className="py-2.5 pr-5 pl-13">
        {t("drawer.emptyFolder")}
      </Text>
    );
  }
  return chats.map((chat) => (
    <DrawerChatItem
      key={chat.id}
      chat={chat}
      folderId={id}
      isPinned={pinnedIds.has(chat.id)}
      nested
      onOpen={onOpenChat}
      onLongPress={onLongPressChat}
    />
  ));
}
