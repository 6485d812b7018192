import type { ChatFolder } from "@/api/records";
import { ConfirmDialog } from "@/design/dialogs/confirm-dialog";
import { PromptDialog } from "@/design/dialogs/prompt-dialog";
import { useText, type Translate } from "@/i18n";

import type { ChatInFolder } from "./folder-actions";

export type ChatDialog =
  | { kind: "chat-rename" | "chat-delete"; chat: { id: string; title?: string } }
  | { kind: "folder-rename" | "folder-delete"; folder: Pick<ChatFolder, "id" | "name"> }
  /** For a chat that is to go into the new folder. */
  | { kind: "folder-create"; chat: ChatInFolder };

type ChatDialogsProps = {
  dialog: ChatDialog | null;
  /** Gets the new name, without blanks at its ends. Not called for none, or for the one that there is. */
  onEnter: (name: string) => void;
  onDelete: () => void;
  /** Called before either of them. */
  onClose: () => void;
};

/** Asks for the name of a chat or folder, or whether it may go. */
export function ChatDialogs({ dialog, onEnter, onDelete, onClose }: ChatDialogsProps) {
  const t = useText();
  const prompt = dialog && promptOf(dialog, t);
  const warning = dialog && warningOf(dialog, t);

  function enter(name: string) {
    onClose();
    if (name !== "" && name !== prompt?.initialValue) onEnter(name);
  }

  function confirmDelete() {
    onClose();
    onDelete();
  }

  return (
    <>
      <PromptDialog
        visible={prompt !== null}
        {...(prompt ?? { title: "", confirmLabel: "" })}
        onConfirm={enter}
        onCancel={onClose}
      />
      <ConfirmDialog
        visible={warning !== null}
        {...(warning ?? { title: "" })}
        confirmLabel={t("common.delete")}
        destructive
        onConfirm={confirmDelete}
        onCancel={onClose}
      />
    </>
  );
}

function promptOf(dialog: ChatDialog, t: Translate) {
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
        initialValue: undefined,
        confirmLabel: t("drawer.create"),
      };
    default:
      return null;
  }
}

function warningOf(dialog: ChatDialog, t: Translate) {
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
