import { isReplaced, MO, UnseenChatsError, withCallbacks } from "@/api/mutations";
import type { ChatHistoryItem } from "@/api/records";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { logger } from "@/utils/logger";

type FolderAction = "create" | "rename" | "move" | "delete";

const logFailure = (action: FolderAction) => (failure: unknown) =>
  logger.error(failure, "ERROR/DRAWER/FOLDER_MUTATION_FAILED", { action });

type FolderActionsOptions = {
  onDeleted: (chatIds: readonly string[]) => void;
  /** The folder wasn't deleted, because it holds chats that the user hasn't seen. */
  onUnseenChats: (folderId: string) => void;
};

/**
 * What can be done to folders. Each call returns at once, and the lists show the change; a new folder shows when it is
 * made. If a change fails, the user gets a notice.
 */
export function useFolderActions({ onDeleted, onUnseenChats }: FolderActionsOptions) {
  const move = useMutationWithAlert(
    withCallbacks(MO.FolderMove, { onError: logFailure("move") }),
    "drawer.folderActionFailed.move",
  );
  const create = useMutationWithAlert(
    withCallbacks(MO.FolderCreate, { onError: logFailure("create") }),
    "drawer.folderActionFailed.create",
    (folderId, variables) => {
      // Not if the user has moved or deleted the chat meanwhile.
      if (variables.chat && !isReplaced(variables)) move.mutate({ chat: variables.chat, to: folderId });
    },
  );
  const rename = useMutationWithAlert(
    withCallbacks(MO.FolderRename, { onError: logFailure("rename") }),
    "drawer.folderActionFailed.rename",
  );
  const remove = useMutationWithAlert(
    withCallbacks(MO.FolderDelete, {
      onError: (failure, folder) => {
        if (failure instanceof UnseenChatsError) onUnseenChats(folder.id);
        else logFailure("delete")(failure);
      },
    }),
    "drawer.folderActionFailed.delete",
    (chatIds) => onDeleted(chatIds),
  );

  return {
    /** Moves the chat, if one is given, into the new folder. */
    create: (name: string, chat?: ChatHistoryItem) => create.mutate({ name, chat }),
    rename: (folderId: string, name: string) => rename.mutate({ folderId, name }),
    move: move.mutate,
    remove: remove.mutate,
  };
}
