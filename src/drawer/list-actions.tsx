import { useQuery } from "@tanstack/react-query";
import { useRef, useState } from "react";

import { QO } from "@/api/queries";
import { useCurrentChat } from "@/chat/store/current-chat";
import { forgetChat, stopAnswering } from "@/chat/turn/open-chat";
import { ConfirmDialog } from "@/design/dialogs/confirm-dialog";
import { useDrawer } from "@/design/panels/drawer-state";
import { useText } from "@/i18n";

import { useChatActions } from "./chat-actions";
import type { HeldChat } from "./chat-row";
import { useFolderActions } from "./folder-actions";
import type { HeldFolder } from "./folder-list";
import { DrawerDialogs, type DrawerDialog } from "./list-dialogs";
import { DrawerMenu, type DrawerMenuAnchor } from "./list-menu";

/** The menus of held chats and folders, with all that follows from them. The caller draws `overlays` over its list. */
export function useDrawerListActions({ onDeleteCurrentChat }: { onDeleteCurrentChat: () => void }) {
  const t = useText();
  const { data: folders = [] } = useQuery(QO.ChatFolders);
  const [menu, setMenu] = useState<DrawerMenuAnchor | null>(null);
  const [dialog, setDialog] = useState<DrawerDialog | null>(null);
  const [failure, setFailure] = useState<string | null>(null);
  /** The chats of the folders that are being deleted. */
  const leaving = useRef(new Map<string, readonly string[]>());

  const chatActions = useChatActions({ onError: (action) => setFailure(t(`drawer.chatActionFailed.${action}`)) });
  const folderActions = useFolderActions({
    onDeleted: (folderId) => {
      const chatIds = leaving.current.get(folderId) ?? [];
      leaving.current.delete(folderId);
      chatIds.forEach(forgetChat);
      if (chatIds.some((id) => id === useCurrentChat.getState().chatId)) onDeleteCurrentChat();
    },
    onError: (action) => setFailure(t(`drawer.folderActionFailed.${action}`)),
  });

  function enter(text: string) {
    setDialog(null);
    if (text === "" || dialog === null) return;
    if (dialog.kind === "chat-rename" && text !== dialog.chat.title) chatActions.rename(dialog.chat.id, text);
    if (dialog.kind === "folder-rename" && text !== dialog.folder.name) folderActions.rename(dialog.folder.id, text);
    if (dialog.kind === "folder-create") folderActions.create(text, dialog.chat);
  }

  function confirmDelete() {
    setDialog(null);
    if (dialog?.kind === "chat-delete") deleteChat(dialog.chat.id);
    if (dialog?.kind === "folder-delete") deleteFolder(dialog.folder.id);
  }

  function deleteChat(id: string) {
    stopAnswering(id);
    chatActions.remove(id);
    if (useCurrentChat.getState().chatId === id) onDeleteCurrentChat();
  }

  function deleteFolder(folderId: string) {
    const chatIds = folders.find(({ id }) => id === folderId)?.chats?.map(({ id }) => id) ?? [];
    leaving.current.set(folderId, chatIds);
    useDrawer.getState().closeFolder(folderId);
    folderActions.remove(folderId);
  }

  const closeFailure = () => setFailure(null);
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
        <DrawerDialogs dialog={dialog} onEnter={enter} onDelete={confirmDelete} onClose={() => setDialog(null)} />
        <ConfirmDialog
          visible={failure !== null}
          title={failure ?? ""}
          message={t("drawer.actionRefused")}
          confirmLabel={t("common.ok")}
          onConfirm={closeFailure}
          onCancel={closeFailure}
        />
      </>
    ),
  };
}
