import { router } from "expo-router";
import { useState } from "react";

import { MO } from "@/api/mutations";
import type { Project, ProjectChat, ProjectPermission } from "@/api/records";
import { forgetChat, stopAnswering } from "@/chat/turn/open-chat";
import { ConfirmDialog } from "@/design/dialogs/confirm-dialog";
import { PromptDialog } from "@/design/dialogs/prompt-dialog";
import { HoldMenu, type HoldMenuRow } from "@/design/panels/hold-menu";
import { useText } from "@/i18n";

import { projectChatAddress } from "../addresses";
import { projectChatRights } from "../project-rights";
import { useChange } from "../use-change";
import type { HeldProjectChat } from "./project-chat-row";

type ChatDialog = { kind: "rename" | "delete"; chat: ProjectChat };

/** The menu of a held chat, with all that follows from it. The caller draws `overlays` over its list. */
export function useChatMenu(project: Project, permissions: ProjectPermission | undefined) {
  const t = useText();
  const { id: projectId } = project;
  const [held, setHeld] = useState<HeldProjectChat | null>(null);
  const [dialog, setDialog] = useState<ChatDialog | null>(null);
  const closeDialog = () => setDialog(null);

  const rename = useChange(MO.ProjectChatRename, "project.overview.renameChatFailed");
  const remove = useChange(MO.ProjectChatDelete, "project.overview.deleteChatFailed", (_answer, { path }) =>
    forgetChat(path.chatId),
  );
  const share = useChange(MO.ProjectChatShare, "project.overview.shareChatFailed");
  const takeBack = useChange(MO.ProjectChatUnshare, "project.overview.shareChatFailed");
  const copy = useChange(MO.ProjectChatFork, "project.overview.forkChatFailed", ({ forkedChatId }) =>
    router.push(projectChatAddress(projectId, { chatId: forkedChatId })),
  );

  function rowsFor(chat: ProjectChat): HoldMenuRow[] {
    const { id: chatId } = chat;
    const rights = projectChatRights(chat, project, permissions);
    const rows: (HoldMenuRow | false)[] = [
      rights.rename && {
        key: "rename",
        icon: "edit",
        label: t("common.rename"),
        onPress: () => setDialog({ kind: "rename", chat }),
      },
      rights.shareInProject && {
        key: "share",
        icon: "share",
        label: chat.isShared ? t("project.overview.removeFromProject") : t("project.overview.shareWithProject"),
        onPress: () => (chat.isShared ? takeBack : share).mutate({ body: { chatId, projectId } }),
      },
      rights.copy && {
        key: "copy",
        icon: "copy",
        label: t("project.overview.continueInCopy"),
        onPress: () => copy.mutate({ body: { chatId } }),
      },
      rights.delete && {
        key: "delete",
        icon: "delete",
        label: t("common.delete"),
        destructive: true,
        onPress: () => setDialog({ kind: "delete", chat }),
      },
    ];
    return rows.filter((row) => row !== false);
  }

  function enterTitle(chat: ProjectChat, newTitle: string) {
    closeDialog();
    if (newTitle !== "" && newTitle !== chat.title) rename.mutate({ body: { chatId: chat.id, newTitle } });
  }

  function confirmDelete({ id: chatId }: ProjectChat) {
    closeDialog();
    stopAnswering(chatId);
    remove.mutate({ path: { chatId }, query: { projectId } });
  }

  return {
    /** A chat with nothing to offer gets no empty menu. */
    openMenu: (target: HeldProjectChat) => {
      if (rowsFor(target.chat).length > 0) setHeld(target);
    },
    overlays: (
      <>
        <HoldMenu anchor={held} rows={held ? rowsFor(held.chat) : []} onClose={() => setHeld(null)} />
        <PromptDialog
          visible={dialog?.kind === "rename"}
          title={t("project.overview.renameChat")}
          placeholder={t("project.overview.chatTitlePlaceholder")}
          initialValue={dialog?.chat.title}
          confirmLabel={t("common.rename")}
          onConfirm={(title) => dialog && enterTitle(dialog.chat, title)}
          onCancel={closeDialog}
        />
        <ConfirmDialog
          visible={dialog?.kind === "delete"}
          destructive
          title={t("project.overview.deleteChatTitle")}
          message={
            dialog?.chat.title
              ? t("project.overview.deleteChatMessage", { title: dialog.chat.title })
              : t("drawer.deleteUntitledChatMessage")
          }
          confirmLabel={t("common.delete")}
          onConfirm={() => dialog && confirmDelete(dialog.chat)}
          onCancel={closeDialog}
        />
      </>
    ),
  };
}
