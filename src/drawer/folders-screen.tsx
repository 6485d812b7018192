import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { ScrollView, View } from "react-native";

import { useWithChanges } from "@/api/chat-changes";
import { QO } from "@/api/queries";
import { BackToChatButton } from "@/design/header/back-to-chat";
import { ListEmpty } from "@/design/lists/list-states";
import { Placeholder } from "@/design/lists/paged-list";
import { useText } from "@/i18n";
import { randomUUID } from "@/platform/device/random-uuid";

import { DrawerFolderList } from "./folder-list";
import { useDrawerListActions } from "./list-actions";

const openChat = (chatId: string) => router.replace({ pathname: "/", params: { chatId } });
const startNewChat = () => router.replace({ pathname: "/", params: { newChat: randomUUID() } });

export function FoldersScreen() {
  const { openChatMenu, openFolderMenu, overlays } = useDrawerListActions({ onDeleteCurrentChat: startNewChat });
  return (
    <View className="flex-1 bg-background">
      <BackToChatButton />
      <ScrollView contentContainerClassName="pt-2 pb-safe-offset-4">
        <Folders onLongPressChat={openChatMenu} onLongPressFolder={openFolderMenu} />
      </ScrollView>
      {overlays}
    </View>
  );
}

type Actions = ReturnType<typeof useDrawerListActions>;
type FoldersProps = {
  onLongPressChat: Actions["openChatMenu"];
  onLongPressFolder: Actions["openFolderMenu"];
};

function Folders(menus: FoldersProps) {
  const t = useText();
  const query = useQuery(useWithChanges(QO.ChatFolders));
  const { data: folders } = query;
  const { data: pinned = [] } = useQuery(useWithChanges(QO.PinnedChats));

  if (!folders) return <Placeholder query={query} failure={t("drawer.foldersLoadFailed")} />;
  if (folders.length === 0) {
    return <ListEmpty description={t("drawer.foldersEmpty", { action: t("drawer.moveToFolder") })} />;
  }
  const pinnedIds = new Set(pinned.map(({ id }) => id));
  return <DrawerFolderList folders={folders} pinnedIds={pinnedIds} onOpenChat={openChat} {...menus} />;
}
