/*
 * Gives a list of project chats its hold menu: the caller passes a held chat to `openMenu` and
 * draws `overlays`. The rows depend on the user's rights to that chat. Sharing and copying start
 * at once, while renaming and deleting first go through a dialog.
 */
import { router } from "expo-router";
import { useState } from "react";

import { MO } from "@/api/mutations";
import type { Project, ProjectChat, ProjectPermission } from "@/api/records";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { HoldMenu, type HoldMenuProps } from "@/design/panels/hold-menu";
import { useChatActions } from "@/drawer/chat-actions";
import { ChatDialogs, deleteRow, renameRow, type ChatDialog } from "@/drawer/chat-dialogs";
import { useText } from "@/i18n";

import { projectChatAddress } from "../addresses";
import { projectChatRights } from "../project-rights";
import type { HeldProjectChat } from "./project-chat-row";

/**
 * Both kinds carry a `chat`, so the handlers below can read its id without checking the kind.
 */
type ProjectChatDialog = Extract<ChatDialog, { kind: "chat-rename" | "chat-delete" }>;

/** The menu of a held chat, with its dialogs. The caller draws `overlays` over its list. */
export function useChatMenu(project: Project, permissions: ProjectPermission | undefined) {
  const t = useText();
  const { id: projectId } = project;
  const [held, setHeld] = useState<HeldProjectChat | null>(null);
  // The dialog keeps its own chat, so it still knows its target after the menu has closed and
  // `held` is null.
  const [dialog, setDialog] = useState<ProjectChatDialog | null>(null);

  const rename = useMutationWithAlert(MO.ProjectChatRename, "drawer.chatActionFailed.rename");
  const { remove } = useChatActions();
  const share = useMutationWithAlert(MO.ProjectChatShare, "project.overview.shareChatFailed");
  const unshare = useMutationWithAlert(MO.ProjectChatUnshare, "project.overview.shareChatFailed");
  // `push` adds a screen for the copy, so going back returns to this project.
  const copy = useMutationWithAlert(MO.ProjectChatFork, "project.overview.forkChatFailed", ({ forkedChatId }) =>
    router.push(projectChatAddress(projectId, { chatId: forkedChatId })),
  );

  // Takes the chat as an argument instead of reading `held`, because `openMenu` needs the rows
  // before anything is held.
  function rowsFor(chat: ProjectChat): HoldMenuProps["rows"] {
    const { id: chatId } = chat;
    const rights = projectChatRights(chat, project, permissions);
    return [
      rights.rename && renameRow(t, () => setDialog({ kind: "chat-rename", chat })),
      rights.shareInProject && {
        key: "share",
        icon: "share",
        label: chat.isShared ? t("project.overview.removeFromProject") : t("project.overview.shareWithProject"),
        // The same row works in both directions: a chat with `isShared` true is unshared, any
        // other is shared. Label and mutation must test the same field, or the row would do the
        // opposite of what it says.
        onPress: () => (chat.isShared ? unshare : share).mutate({ body: { chatId, projectId } }),
      },
      rights.copy && {
        icon: "copy",
        label: t("project.overview.continueInCopy"),
        onPress: () => copy.mutate({ body: { chatId }, projectId }),
      },
      rights.delete && deleteRow(t, () => setDialog({ kind: "chat-delete", chat })),
    ];
  }

  return {
    /** Does nothing for a chat whose menu would be empty. */
    openMenu: (target: HeldProjectChat) => {
      // Missing rights leave `false` in the array. With all four missing, `some(Boolean)` is
      // false, `held` stays null and no empty menu opens.
      if (rowsFor(target.chat).some(Boolean)) setHeld(target);
    },
    overlays: (
      <>
        <HoldMenu anchor={held} rows={held ? rowsFor(held.chat) : []} onClose={() => setHeld(null)} />
        <ChatDialogs
          dialog={dialog}
          onSubmitName={(newTitle) => dialog && rename.mutate({ body: { chatId: dialog.chat.id, newTitle } })}
          onDelete={() => dialog && remove(dialog.chat.id, projectId)}
          onClose={() => setDialog(null)}
        />
      </>
    ),
  };
}
