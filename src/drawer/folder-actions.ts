import { useMutation } from "@tanstack/react-query";

import { MO, withCallbacks } from "@/api/mutations";
import { logger } from "@/utils/logger";

export type FolderAction = "create" | "rename" | "move" | "delete";

/** A chat and the folder that it stands in. */
export type ChatInFolder = { id: string; from: string | null };

type FolderActionCallbacks = {
  onDeleted: (folderId: string) => void;
  /** The folders are as before, and the failure is logged. */
  onError: (action: FolderAction) => void;
};

/** What can be done to folders. Each call returns at once; the folders change when the server has answered. */
export function useFolderActions({ onDeleted, onError }: FolderActionCallbacks) {
  const reportAs = (action: FolderAction) => (failure: unknown) => {
    logger.error(failure, "ERROR/DRAWER/FOLDER_MUTATION_FAILED", { action });
    onError(action);
  };

  const move = useMutation(withCallbacks(MO.FolderMove, { onError: reportAs("move") }));
  const create = useMutation(
    withCallbacks(MO.FolderCreate, {
      onSuccess: ({ folderId }, { chat }: { name: string; chat?: ChatInFolder }) => {
        if (chat) move.mutate({ chatId: chat.id, from: chat.from ?? undefined, to: folderId });
      },
      onError: reportAs("create"),
    }),
  );
  const rename = useMutation(withCallbacks(MO.FolderRename, { onError: reportAs("rename") }));
  const remove = useMutation(
    withCallbacks(MO.FolderDelete, {
      onSuccess: (_tree, folderId: string) => onDeleted(folderId),
      onError: reportAs("delete"),
    }),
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
