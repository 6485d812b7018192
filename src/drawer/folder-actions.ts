import { MO, withCallbacks } from "@/api/mutations";
import { useChange } from "@/design/dialogs/use-change";
import { logger } from "@/utils/logger";

type FolderAction = "create" | "rename" | "move" | "delete";

/** A chat and the folder that it stands in. */
export type ChatInFolder = { id: string; from: string | null };

type NewFolder = { name: string; chat?: ChatInFolder };

const report =
  <Variables>(action: FolderAction) =>
  (failure: unknown, _variables: Variables) =>
    logger.error(failure, "ERROR/DRAWER/FOLDER_MUTATION_FAILED", { action });

/**
 * What can be done to folders. Each call returns at once; the folders change when the server has answered, and the user
 * is told when they don't.
 */
export function useFolderActions({ onDeleted }: { onDeleted: (folderId: string) => void }) {
  const move = useChange(withCallbacks(MO.FolderMove, { onError: report("move") }), "drawer.folderActionFailed.move");
  const create = useChange(
    withCallbacks(MO.FolderCreate, { onError: report<NewFolder>("create") }),
    "drawer.folderActionFailed.create",
    ({ folderId }, { chat }) => {
      if (chat) move.mutate({ chatId: chat.id, from: chat.from ?? undefined, to: folderId });
    },
  );
  const rename = useChange(
    withCallbacks(MO.FolderRename, { onError: report("rename") }),
    "drawer.folderActionFailed.rename",
  );
  const remove = useChange(
    withCallbacks(MO.FolderDelete, { onError: report("delete") }),
    "drawer.folderActionFailed.delete",
    (_tree, folderId) => onDeleted(folderId),
  );

  return {
    /** Moves the chat, if one is given, into the new folder. */
    create: (name: string, chat?: ChatInFolder) => create.mutate({ name, chat }),
    rename: (folderId: string, name: string) => rename.mutate({ folderId, name }),
    /** Null stands for no folder. */
    move: ({ chatId, from, to }: { chatId: string; from: string | null; to: string | null }) =>
      move.mutate({ chatId, from: from ?? undefined, to: to ?? undefined }),
    remove: (folderId: string) => remove.mutate(folderId),
  };
}
