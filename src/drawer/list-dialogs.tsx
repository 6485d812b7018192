import type { ChatFolder, ChatHistoryItem } from "@/api/records";
import { ConfirmDialog } from "@/design/dialogs/confirm-dialog";
import { PromptDialog } from "@/design/dialogs/prompt-dialog";
import { useText, type Translate } from "@/i18n";

import type { ChatInFolder } from "./folder-actions";

export type DrawerDialog =
  | { kind: "chat-rename" | "chat-delete"; chat: ChatHistoryItem }
  | { kind: "folder-rename" | "folder-delete"; folder: Pick<ChatFolder, "id" | "name"> }
  /** For a chat that is to go into the new folder. */
  | { kind: "folder-create"; chat: ChatInFolder };

type DrawerDialogsProps = {
  dialog: DrawerDialog | null;
  /** The text of a prompt, without blanks at its ends. */
  onEnter: (text: string) => void;
  onDelete: () => void;
  onClose: () => void;
};

/** Asks for a name, or whether something may go. */
export function DrawerDialogs({ dialog, onEnter, onDelete, onClose }: DrawerDialogsProps) {
  const t = useText();
  const prompt = dialog && promptOf(dialog, t);
  const warning = dialog && warningOf(dialog, t);
  return (
    <>
      <PromptDialog
        visible={prompt !== null}
        {...(prompt ?? { title: "", confirmLabel: "" })}
        onConfirm={onEnter}
        onCancel={onClose}
      />
      <ConfirmDialog
        visible={warning !== null}
        {...(warning ?? { title: "" })}
        confirmLabel={t("common.delete")}
        destructive
        onConfirm={onDelete}
        onCancel={onClose}
      />
    </>
  );
}

function promptOf(dialog: DrawerDialog, t: Translate) {
  switch (dialog.kind) {
    case "chat-rename":
      return {
        title: t("drawer.renameChat"),
        placeholder: t("drawer.chatTitle"),
        initialValue: dialog.chat.title,
        confirmLabel: t("common.rename"),
      };
    case "folder-rename":
      return {
        title: t("drawer.renameFolder"),
        placeholder: t("drawer.folderName"),
        initialValue: dialog.folder.name,
        confirmLabel: t("common.rename"),
      };
    case "folder-create":
      return {
        title: t("drawer.newFolder"),
        placeholder: t("drawer.folderName"),
        confirmLabel: t("drawer.create"),
      };
    default:
      return null;
  }
}

function warningOf(dialog: DrawerDialog, t: Translate) {
  switch (dialog.kind) {
    case "chat-delete": {
      const { title } = dialog.chat;
      return {
        title: t("drawer.deleteChat"),
        message: title ? t("drawer.deleteChatMessage", { title }) : t("drawer.deleteUntitledChatMessage"),
      };
    }
    case "folder-delete":
      return {
        title: t("drawer.deleteFolder"),
        message: t("drawer.deleteFolderMessage", { name: dialog.folder.name }),
      };
    default:
      return null;
  }
}
