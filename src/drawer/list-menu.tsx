import type { ChatFolder } from "@/api/records";
import { HoldMenu, type HoldMenuRow } from "@/design/panels/hold-menu";
import { useText, type Translate } from "@/i18n";

import type { useChatActions, useFolderActions } from "./chat-actions";
import type { HeldChat } from "./chat-row";
import type { HeldFolder } from "./folder-list";
import { deleteRow, renameRow, type ChatDialog } from "./chat-dialogs";

/** The held row and where it was pressed. "move" is the second page of a chat's menu, which lists the folders. */
export type DrawerMenuAnchor = ({ kind: "chat" | "move" } & HeldChat) | ({ kind: "folder" } & HeldFolder);

type MenuActions = {
  chats: Pick<ReturnType<typeof useChatActions>, "pin" | "unpin">;
  folders: Pick<ReturnType<typeof useFolderActions>, "move">;
  openDialog: (dialog: ChatDialog) => void;
  openMenu: (anchor: DrawerMenuAnchor) => void;
};

type DrawerMenuProps = MenuActions & {
  anchor: DrawerMenuAnchor | null;
  tree: readonly ChatFolder[];
  onClose: () => void;
};

export function DrawerMenu({ anchor, tree, onClose, ...actions }: DrawerMenuProps) {
  const t = useText();
  return <HoldMenu anchor={anchor} rows={anchor ? menuRows(anchor, tree, actions, t) : []} onClose={onClose} />;
}

function menuRows(
  held: DrawerMenuAnchor,
  tree: readonly ChatFolder[],
  actions: MenuActions,
  t: Translate,
): HoldMenuRow[] {
  switch (held.kind) {
    case "chat":
      return chatRows(held, actions, t);
    case "move":
      return moveRows(held, tree, actions, t);
    case "folder":
      return folderRows(held, actions, t);
  }
}

function chatRows(held: HeldChat, { chats, openDialog, openMenu }: MenuActions, t: Translate): HoldMenuRow[] {
  const { chat, isPinned } = held;
  return [
    isPinned
      ? { key: "pin", icon: "unpin", label: t("drawer.unpin"), onPress: () => chats.unpin(chat) }
      : { key: "pin", icon: "pin", label: t("drawer.pin"), onPress: () => chats.pin(chat) },
    renameRow(t, () => openDialog({ kind: "chat-rename", chat })),
    {
      icon: "move",
      label: t("drawer.moveToFolder"),
      keepOpen: true,
      onPress: () => openMenu({ ...held, kind: "move" }),
    },
    deleteRow(t, () => openDialog({ kind: "chat-delete", chat })),
  ];
}

function moveRows(
  { chat, folderId }: HeldChat,
  tree: readonly ChatFolder[],
  { folders, openDialog }: MenuActions,
  t: Translate,
): HoldMenuRow[] {
  const moveTo = (to?: string) => () => folders.move({ chat, to });
  const removal: HoldMenuRow = {
    icon: "folder-remove",
    label: t("drawer.removeFromFolder"),
    onPress: moveTo(),
  };
  return [
    ...(folderId === undefined ? [] : [removal]),
    ...tree
      .filter(({ id }) => id !== folderId)
      .map(({ id, name }): HoldMenuRow => ({ key: id, icon: "folder", label: name, onPress: moveTo(id) })),
    {
      icon: "folder-add",
      label: t("drawer.newFolderEllipsis"),
      onPress: () => openDialog({ kind: "folder-create", chat }),
    },
  ];
}

function folderRows(folder: HeldFolder, { openDialog }: MenuActions, t: Translate): HoldMenuRow[] {
  return [
    renameRow(t, () => openDialog({ kind: "folder-rename", folder })),
    deleteRow(t, () => openDialog({ kind: "folder-delete", folder })),
  ];
}
