import { MO, UnseenChatsError, withCallbacks } from "@/api/mutations";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { logger } from "@/utils/logger";

type FolderAction = "create" | "rename" | "move" | "delete";

/** A chat and the folder that it is in, if any. */
export type ChatInFolder = { id: string; from?: string };

type NewFolder = { name: string; chat?: ChatInFolder };

const logFailure =
  <Variables>(action: FolderAction) =>
  (failure: unknown, _variables: Variables) =>
    logger.error(failure, "ERROR/DRAWER/FOLDER_MUTATION_FAILED", { action });

type FolderActionsOptions = {
  onDeleted: (chatIds: readonly string[]) => void;
  /** The folder wasn't deleted, because it holds chats that the user hasn't seen. */
  onUnseenChats: (folderId: string) => void;
};

/**
 * What can be done to folders. Each call returns at once. A new name and a moved chat show at once; if a change fails,
 * the user gets a notice.
 */
export function useFolderActions({ onDeleted, onUnseenChats }: FolderActionsOptions) {
  const move = useMutationWithAlert(
    withCallbacks(MO.FolderMove, { onError: logFailure("move") }),
    "drawer.folderActionFailed.move",
  );
  const create = useMutationWithAlert(
    withCallbacks(MO.FolderCreate, { onError: logFailure<NewFolder>("create") }),
    "drawer.folderActionFailed.create",
    ({ folderId }, { chat }) => {
      if (chat) move.mutate({ chatId: chat.id, from: chat.from, to: folderId });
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
        else logFailure("delete")(failure, folder);
      },
    }),
    "drawer.folderActionFailed.delete",
    ({ chatIds }) => onDeleted(chatIds),
  );

  return {
    /** Moves the chat, if one is given, into the new folder. */
    create: (name: string, chat?: ChatInFolder) => create.mutate({ name, chat }),
    rename: (folderId: string, name: string) => rename.mutate({ folderId, name }),
    move: move.mutate,
    remove: remove.mutate,
  };
}
