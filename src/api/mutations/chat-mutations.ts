import type { MutationFunctionContext, QueryClient } from "@tanstack/react-query";

import { t } from "@/i18n";
import { randomUUID } from "@/platform/device/random-uuid";

import { UserFacingError } from "../errors";
import type { ChatFolder, FolderTree, FolderTreeChange } from "../generated/types.gen";
import {
  deleteV1UserHistoryChatIdMutation,
  postV1UserFoldersCreateFolder,
  postV1UserFoldersDeleteFolderTree,
  postV1UserFoldersListFolderTree,
  postV1UserFoldersPinChatMutation,
  postV1UserFoldersUnpinChatMutation,
  postV1UserFoldersUpdateFolderTree,
} from "../operations";
import { QOI } from "../paged-queries";
import { chatSearches, projectKeys, QO } from "../queries";
import { shareChat } from "../sharing";
import {
  commitChatChange,
  rollBackChatChange,
  showChatChange,
  showFolderChange,
  showMove,
  showPinned,
} from "./cached-chats";
import {
  freshQuery,
  createOnce,
  defineMutation,
  defineDeletion,
  reload,
  sendOperation,
  sendOrFind,
} from "./define-mutation";
import { beginDeletion, cancelDeletion, isUnchanged, markDeleted } from "./deleted-chats";
import type { OptimisticChange as Change } from "./optimistic-change";

/** Every change of a folder responds with the whole tree, which replaces the cached one. */
type FolderTreeResponse = { data: FolderTree };

// Mutations with the same scope run one after the other. At the same time, they could overwrite each other's change.
const scope = { id: "chat-folders" };
const type = "chats";

const rollBack = (_: Error, _variables: unknown, change: Change | undefined, { client }: MutationFunctionContext) =>
  rollBackChatChange(client, change);

const folderChange = { scope, onError: rollBack };

/** Another device has put chats into a folder that is to be deleted. The user must see them first. */
export class UnseenChatsError extends UserFacingError {
  constructor() {
    super(t("drawer.folderHasMoreChats"));
  }
}

async function updateFolderTree(body: FolderTreeChange): Promise<FolderTreeResponse> {
  return (await postV1UserFoldersUpdateFolderTree({ body, throwOnError: true })).data;
}

const loadFolderTree = async (): Promise<FolderTreeResponse> =>
  (await postV1UserFoldersListFolderTree({ body: { type }, throwOnError: true })).data;

/** Loads the folder tree, and returns it if the change is in it. */
async function findFolderTree(isChanged: (folders: readonly ChatFolder[]) => boolean) {
  const tree = await loadFolderTree();
  return isChanged(tree.data.tree ?? []) && tree;
}

/**
 * Puts a new tree into the cache. A tree that was requested before would undo the change, so that request is cancelled.
 * After a sign-out the query is gone, and nothing is written.
 */
async function writeFolderTree(client: QueryClient, tree: FolderTreeResponse): Promise<void> {
  const { queryKey } = QO.ChatFolders;
  if (client.getQueryData(queryKey)) await client.cancelQueries({ queryKey, exact: true });
  // With `setData`, unlike `setQueryData`, it counts as loaded, and `OptimisticChange` shows pending changes on top of
  // it.
  client.getQueryCache().find({ queryKey, exact: true })?.setData(tree);
}

const showTree = (
  tree: FolderTreeResponse,
  _variables: unknown,
  change: Change,
  { client }: MutationFunctionContext,
) => {
  change.commit();
  return writeFolderTree(client, tree);
};

const renameChat = ({ chatId, title }: { chatId: string; title: string }) =>
  updateFolderTree({ action: "rename-chat", itemIds: [chatId], type, updatedName: title });

const chatIdsIn = ({ chats = [] }: Pick<ChatFolder, "chats">) => chats.map(({ id }) => id);

const folderOf = (chatId: string, folders: readonly ChatFolder[]) =>
  folders.find(({ chats = [] }) => chats.some(({ id }) => id === chatId));

export type FolderMove = {
  chatId: string;
  /** Undefined if the chat is in no folder. */
  from?: string;
  /** Undefined to remove the chat from its folder. */
  to?: string;
};

export function folderMoveBody({ chatId, from, to }: FolderMove): FolderTreeChange {
  const itemIds = [chatId];
  if (!to) return { action: "remove-from-folder", folderId: from ?? "", itemIds, type };
  if (!from) return { action: "add-to-folder", folderId: to, itemIds, type };
  return { action: "move-to-folder", itemIds, moveFromFolderId: from, moveToFolderId: to, type };
}

type Pinning = { body: { chatId: string } };

const pinning = (isPinned: boolean) => ({
  subject: ({ body: { chatId } }: Pinning) => ["pin", chatId],
  find: async ({ body: { chatId } }: Pinning, { client }: MutationFunctionContext) => {
    const pinned = await client.query(await freshQuery(client, QO.PinnedChats));
    return pinned.some(({ id }) => id === chatId) === isPinned;
  },
  onMutate: ({ body: { chatId } }: Pinning, { client }: MutationFunctionContext) =>
    showPinned(client, chatId, isPinned),
  onError: rollBack,
  onSuccess: (_result: unknown, _chat: unknown, change: Change, { client }: MutationFunctionContext) => {
    change.commit();
    return reload(client, QO.PinnedChats.queryKey);
  },
});

export const chatMutations = {
  ChatDelete: defineDeletion(sendOperation(deleteV1UserHistoryChatIdMutation()), {
    scope,
    isRepeatable: ({ path: { chatId } }) => isUnchanged(chatId),
    deletes: ({ path: { chatId } }) => [chatId],
    // The chat may be one of a project.
    updates: ({ path: { chatId } }) => ({ queryKey: projectKeys.chats(), removed: [chatId] }),
    onMutate: ({ path: { chatId } }, { client }) => {
      beginDeletion(client, [chatId]);
      return showChatChange(client, chatId, () => undefined);
    },
    onError: (_error, { path: { chatId } }, change, { client }) => {
      cancelDeletion([chatId]);
      rollBackChatChange(client, change);
    },
    onSuccess: async (_result, { path: { chatId } }, change, { client }) => {
      await commitChatChange(client, change);
      markDeleted(client, [chatId]);
      await reload(client, QO.ChatFolders.queryKey);
    },
  }),
  ChatPin: defineMutation(sendOperation(postV1UserFoldersPinChatMutation()), pinning(true)),
  ChatUnpin: defineMutation(sendOperation(postV1UserFoldersUnpinChatMutation()), pinning(false)),
  ChatRename: defineMutation(renameChat, {
    scope,
    subject: ({ chatId }) => ["title", chatId],
    isRepeatable: true,
    updates: ({ chatId, title }) => ({ queryKey: projectKeys.chats(), changed: { id: chatId, title } }),
    onMutate: ({ chatId, title }, { client }) => showChatChange(client, chatId, (chat) => ({ ...chat, title })),
    onError: rollBack,
    onSuccess: async (tree, _renamed, change, { client }) => {
      await commitChatChange(client, change);
      await writeFolderTree(client, tree);
    },
  }),
  ChatShare: defineMutation(({ chatId, title }: { chatId: string; title: string }) => shareChat(chatId, title), {
    // This updates the shared copy.
    isRepeatable: true,
    invalidates: () => [QOI.SharedChats.queryKey],
  }),
  FolderCreate: defineMutation(
    async ({ name }: { name: string }) => {
      const folderId = randomUUID();
      const create = () => postV1UserFoldersCreateFolder({ body: { folderId, name, type }, throwOnError: true });
      return createOnce(
        ["folder", name],
        async () => ({ folderId, tree: (await create()).data }),
        async () => {
          const tree = await findFolderTree((folders) => folders.some(({ id }) => id === folderId));
          return tree && { folderId, tree };
        },
      );
    },
    {
      ...folderChange,
      onSuccess: ({ tree }, _variables, _snapshot, { client }) => writeFolderTree(client, tree),
    },
  ),
  /**
   * Deletes a folder with the chats in it. `chats` are those that the user has seen there; if it holds others, nothing is
   * deleted. The ids of the deleted ones are in the result.
   */
  FolderDelete: defineMutation(
    async ({ id: folderId, ...seen }: Pick<ChatFolder, "id" | "chats">, { client }) => {
      const loaded = await loadFolderTree();
      const folder = loaded.data.tree?.find(({ id }) => id === folderId);
      if (!folder) {
        // Another device has deleted it. Only the other lists tell which of its chats are left.
        await reload(client, QOI.ChatHistory.queryKey, QO.PinnedChats.queryKey);
        return { tree: loaded, chatIds: [] };
      }
      const chatIds = chatIdsIn(folder);
      if (chatIds.some((id) => !chatIdsIn(seen).includes(id))) {
        await writeFolderTree(client, loaded);
        throw new UnseenChatsError();
      }
      const tree = await sendOrFind(
        postV1UserFoldersDeleteFolderTree({ body: { folderId, type }, throwOnError: true }).then(({ data }) => data),
        () => findFolderTree((folders) => folders.every(({ id }) => id !== folderId)),
      );
      return { tree, chatIds };
    },
    {
      ...folderChange,
      deletes: ({ id, ...seen }) => [id, ...chatIdsIn(seen)],
      onSuccess: async ({ tree, chatIds }, _folder, _snapshot, { client }) => {
        // Before the folder goes: a chat in no folder would show among the others.
        for (const id of chatIds) showChatChange(client, id, () => undefined).commit();
        markDeleted(client, chatIds);
        await writeFolderTree(client, tree);
        void reload(client, QOI.ChatHistory.queryKey, QO.PinnedChats.queryKey, chatSearches());
      },
    },
  ),
  FolderMove: defineMutation((move: FolderMove) => updateFolderTree(folderMoveBody(move)), {
    ...folderChange,
    subject: ({ chatId }) => ["folder of", chatId],
    find: ({ chatId, to }) => findFolderTree((folders) => folderOf(chatId, folders)?.id === to),
    onMutate: (move, { client }) => showMove(client, move),
    onSuccess: showTree,
  }),
  FolderRename: defineMutation(
    ({ folderId, name }: { folderId: string; name: string }) =>
      updateFolderTree({ action: "update-folder-name", folderId, newName: name, type }),
    {
      ...folderChange,
      subject: ({ folderId }) => ["name of", folderId],
      find: ({ folderId, name }) =>
        findFolderTree((folders) => folders.some((folder) => folder.id === folderId && folder.name === name)),
      onMutate: ({ folderId, name }, { client }) =>
        showFolderChange(client, (folders) =>
          folders.map((folder) => (folder.id === folderId ? { ...folder, name } : folder)),
        ),
      onSuccess: showTree,
    },
  ),
};
