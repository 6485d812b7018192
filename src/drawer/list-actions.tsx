import { useQuery } from "@tanstack/react-query";
import { useState } from "react";

import { useWithChanges } from "@/api/chat-changes";
import { QO } from "@/api/queries";
import type { ChatFolder } from "@/api/records";
import { useCurrentChat } from "@/chat/store/current-chat";
import { useDrawer } from "@/design/panels/drawer-state";

import { useChatActions, useFolderActions } from "./chat-actions";
import { ChatDialogs, type ChatDialog } from "./chat-dialogs";
import type { HeldChat } from "./chat-row";
import type { HeldFolder } from "./folder-list";
import { DrawerMenu, type DrawerMenuAnchor } from "./list-menu";

/** The menus of held chats and folders, with their dialogs. The caller draws `overlays` over its list. */
export function useDrawerListActions({ onDeleteCurrentChat }: { onDeleteCurrentChat: () => void }) {
  const { data: folders = [] } = useQuery(useWithChanges(QO.ChatFolders));
  const [menu, setMenu] = useState<DrawerMenuAnchor | null>(null);
  const [dialog, setDialog] = useState<ChatDialog | null>(null);

  const chatActions = useChatActions();
  const folderActions = useFolderActions({
    onDeleted: (chatIds) => {
      if (chatIds.some((id) => id === useCurrentChat.getState().chatId)) onDeleteCurrentChat();
    },
    onUnseenChats: (openFolderId) => useDrawer.setState({ openFolderId }),
  });

  function submitName(name: string) {
    if (dialog?.kind === "chat-rename") chatActions.rename(dialog.chat.id, name);
    if (dialog?.kind === "folder-rename") folderActions.rename(dialog.folder.id, name);
    if (dialog?.kind === "folder-create") folderActions.create(name, dialog.chat);
  }

  function confirmDelete() {
    if (dialog?.kind === "chat-delete") deleteChat(dialog.chat.id);
    if (dialog?.kind === "folder-delete") deleteFolder(dialog.folder);
  }

  function deleteChat(id: string) {
    chatActions.remove(id);
    if (useCurrentChat.getState().chatId === id) onDeleteCurrentChat();
  }

  function deleteFolder(folder: ChatFolder) {
    useDrawer.getState().closeFolder(folder.id);
    folderActions.remove(folder);
  }

  return {
    openChatMenu: (held: HeldChat) => setMenu({ ...held, kind: "chat" }),
    openFolderMenu: (held: HeldFolder) => setMenu({ ...held, kind: "folder" }),
    overlays: (
      <>
        <DrawerMenu
          anchor={menu}
          tree={folders}
          chats={chatActions}
          folders={folderActions}
          openDialog={setDialog}
          openMenu={setMenu}
          onClose={() => setMenu(null)}
        />
        <ChatDialogs
          dialog={dialog}
          onSubmitName={submitName}
          onDelete={confirmDelete}
          onClose={() => setDialog(null)}
        />
      </>
    ),
  };
}
