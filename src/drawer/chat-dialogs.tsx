import type { ChatFolder, ChatHistoryItem } from "@/api/records";
import { ConfirmDialog } from "@/design/dialogs/confirm-dialog";
import { PromptDialog } from "@/design/dialogs/prompt-dialog";
import type { HoldMenuRow } from "@/design/panels/hold-menu";
import { useText, type Translate } from "@/i18n";

export type ChatDialog =
  | { kind: "chat-rename" | "chat-delete"; chat: { id: string; title?: string } }
  | { kind: "folder-rename" | "folder-delete"; folder: ChatFolder }
  /** Makes a folder and moves the chat into it. */
  | { kind: "folder-create"; chat: ChatHistoryItem };

/** The rows that open the dialogs, for every menu of a chat or folder. */
export const renameRow = (t: Translate, onPress: () => void): HoldMenuRow => ({
  icon: "edit",
  label: t("common.rename"),
  onPress,
});
export const deleteRow = (t: Translate, onPress: () => void): HoldMenuRow => ({
  icon: "delete",
  label: t("common.delete"),
  destructive: true,
  onPress,
});

type ChatDialogsProps = {
  dialog: ChatDialog | null;
  /** Gets the new name, trimmed. Not called when the name is empty or unchanged. */
  onSubmitName: (name: string) => void;
  onDelete: () => void;
  /** Called first, also before `onSubmitName` and `onDelete`. */
  onClose: () => void;
};

/** The dialogs that ask for the name of a chat or folder, or confirm that it is to be deleted. */
export function ChatDialogs({ dialog, onSubmitName, onDelete, onClose }: ChatDialogsProps) {
  const t = useText();
  const nameInput = dialog && nameInputOf(dialog, t);
  const confirmation = dialog && confirmationOf(dialog, t);

  function submitName(name: string) {
    onClose();
    if (name !== "" && name !== nameInput?.initialValue) onSubmitName(name);
  }

  function confirmDelete() {
    onClose();
    onDelete();
  }

  return (
    <>
      <PromptDialog
        visible={nameInput !== null}
        {...(nameInput ?? { title: "", confirmLabel: "" })}
        onConfirm={submitName}
        onCancel={onClose}
      />
      <ConfirmDialog
        visible={confirmation !== null}
        {...(confirmation ?? { title: "" })}
        confirmLabel={t("common.delete")}
        destructive
        onConfirm={confirmDelete}
        onCancel={onClose}
      />
    </>
  );
}

function nameInputOf(dialog: ChatDialog, t: Translate) {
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

function confirmationOf(dialog: ChatDialog, t: Translate) {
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
