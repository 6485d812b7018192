import { MO, withCallbacks } from "@/api/mutations";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { logger } from "@/utils/logger";

type FolderAction = "create" | "rename" | "move" | "delete";

/** A chat and the folder that it is in, if any. */
export type ChatInFolder = { id: string; from: string | null };

type NewFolder = { name: string; chat?: ChatInFolder };

const logFailure =
  <Variables>(action: FolderAction) =>
  (failure: unknown, _variables: Variables) =>
    logger.error(failure, "ERROR/DRAWER/FOLDER_MUTATION_FAILED", { action });

/**
 * What can be done to folders. Each call returns at once. The folders change once the server has responded; if that
 * fails, the user gets a notice.
 */
export function useFolderActions({ onDeleted }: { onDeleted: (folderId: string) => void }) {
  const move = useMutationWithAlert(
    withCallbacks(MO.FolderMove, { onError: logFailure("move") }),
    "drawer.folderActionFailed.move",
  );
  const create = useMutationWithAlert(
    withCallbacks(MO.FolderCreate, { onError: logFailure<NewFolder>("create") }),
    "drawer.folderActionFailed.create",
    ({ folderId }, { chat }) => {
      if (chat) move.mutate({ chatId: chat.id, from: chat.from ?? undefined, to: folderId });
    },
  );
  const rename = useMutationWithAlert(
    withCallbacks(MO.FolderRename, { onError: logFailure("rename") }),
    "drawer.folderActionFailed.rename",
  );
  const remove = useMutationWithAlert(
    withCallbacks(MO.FolderDelete, { onError: logFailure("delete") }),
    "drawer.folderActionFailed.delete",
    (_tree, folderId) => onDeleted(folderId),
  );

  return {
    /** Moves the chat, if one is given, into the new folder. */
    create: (name: string, chat?: ChatInFolder) => create.mutate({ name, chat }),
    rename: (folderId: string, name: string) => rename.mutate({ folderId, name }),
    /** `null` means no folder. */
    move: ({ chatId, from, to }: { chatId: string; from: string | null; to: string | null }) =>
      move.mutate({ chatId, from: from ?? undefined, to: to ?? undefined }),
    remove: (folderId: string) => remove.mutate(folderId),
  };
}
