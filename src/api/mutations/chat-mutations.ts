import type { MutationFunctionContext, QueryClient } from "@tanstack/react-query";

import { randomUUID } from "@/platform/device/random-uuid";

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
import { forgetDeletedChat, keepChatChange, showChatChange, showPinned, takeBackChatChange } from "./cached-chats";
import { anew, createOnce, define, defineDeletion, refresh, send } from "./definition";
import { beginDeletion, cancelDeletion } from "./deleted-chats";
import type { OptimisticChange as Change } from "./optimistic-change";

/** The chats of projects are renamed and deleted by the same requests from their own screen. */
const alters = () => [projectKeys.chats()];

/** The response to every change of a folder is the whole tree, which takes the place of the cached one. */
type FolderTreeResponse = { data: FolderTree };

// The server keeps one folder tree, so changes of it go out one after the other.
const scope = { id: "chat-folders" };
const type = "chats";

const folderChange = {
  scope,
  onError: (_error: Error, _change: unknown, _snapshot: unknown, { client }: MutationFunctionContext) =>
    takeBackChatChange(client),
};

async function updateFolderTree(body: FolderTreeChange): Promise<FolderTreeResponse> {
  return (await postV1UserFoldersUpdateFolderTree({ body, throwOnError: true })).data;
}

/** The folders as the server has them now, if they are as wished. */
async function findFolderTree(isAsWished: (folders: readonly ChatFolder[]) => boolean) {
  const { data } = await postV1UserFoldersListFolderTree({ body: { type }, throwOnError: true });
  return isAsWished(data.data.tree ?? []) && data;
}

/**
 * A tree that was asked for before would undo the change. An entry that is gone belonged to a user who has signed out.
 */
async function writeFolderTree(client: QueryClient, tree: FolderTreeResponse): Promise<void> {
  const { queryKey } = QO.ChatFolders;
  if (client.getQueryData(queryKey)) await client.cancelQueries({ queryKey, exact: true });
  // As if it had been asked for: changes that are still on their way are shown on top of it.
  client.getQueryCache().find({ queryKey, exact: true })?.setData(tree);
}

const renameChat = ({ chatId, title }: { chatId: string; title: string }) =>
  updateFolderTree({ action: "rename-chat", itemIds: [chatId], type, updatedName: title });

const folderOf = (chatId: string, folders: readonly ChatFolder[]) =>
  folders.find(({ chats = [] }) => chats.some(({ id }) => id === chatId));

export type FolderMove = {
  chatId: string;
  /** None for a chat that is in no folder. */
  from?: string;
  /** None takes the chat out of its folder. */
  to?: string;
};

export function folderMoveBody({ chatId, from, to }: FolderMove): FolderTreeChange {
  const itemIds = [chatId];
  if (!to) return { action: "remove-from-folder", folderId: from ?? "", itemIds, type };
  if (!from) return { action: "add-to-folder", folderId: to, itemIds, type };
  return { action: "move-to-folder", itemIds, moveFromFolderId: from, moveToFolderId: to, type };
}

const pinning = (isPinned: boolean) => ({
  find: async ({ body: { chatId } }: { body: { chatId: string } }, { client }: MutationFunctionContext) => {
    const pinned = await client.query(await anew(client, QO.PinnedChats));
    return pinned.some(({ id }) => id === chatId) === isPinned;
  },
  onMutate: ({ body: { chatId } }: { body: { chatId: string } }, { client }: MutationFunctionContext) =>
    showPinned(client, chatId, isPinned),
  onError: (_error: Error, _chat: unknown, change: Change | undefined, { client }: MutationFunctionContext) =>
    takeBackChatChange(client, change),
  onSuccess: (_result: unknown, _chat: unknown, change: Change, { client }: MutationFunctionContext) => {
    change.keep();
    return refresh(client, QO.PinnedChats.queryKey);
  },
});

export const chatMutations = {
  ChatDelete: defineDeletion(send(deleteV1UserHistoryChatIdMutation()), {
    scope,
    alters,
    onMutate: ({ path: { chatId } }, { client }) => {
      beginDeletion([chatId]);
      return showChatChange(client, chatId, () => undefined);
    },
    onError: (_error, { path: { chatId } }, change, { client }) => {
      cancelDeletion([chatId]);
      takeBackChatChange(client, change);
    },
    onSuccess: async (_result, { path: { chatId } }, change, { client }) => {
      await keepChatChange(client, change);
      forgetDeletedChat(client, chatId);
      await refresh(client, QO.ChatFolders.queryKey);
    },
  }),
  ChatPin: define(send(postV1UserFoldersPinChatMutation()), pinning(true)),
  ChatUnpin: define(send(postV1UserFoldersUnpinChatMutation()), pinning(false)),
  ChatRename: define(renameChat, {
    scope,
    alters,
    // No list is sure to hold the chat, and the same title again changes nothing.
    find: renameChat,
    onMutate: ({ chatId, title }, { client }) => showChatChange(client, chatId, (chat) => ({ ...chat, title })),
    onError: (_error, _variables, change, { client }) => takeBackChatChange(client, change),
    onSuccess: async (tree, _renamed, change, { client }) => {
      await keepChatChange(client, change);
      await writeFolderTree(client, tree);
    },
  }),
  ChatShare: define(({ chatId, title }: { chatId: string; title: string }) => shareChat(chatId, title), {
    alters: () => [QOI.SharedChats.queryKey],
  }),
  FolderCreate: define(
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
  FolderDelete: define(
    async (folderId: string) => {
      return (await postV1UserFoldersDeleteFolderTree({ body: { folderId, type }, throwOnError: true })).data;
    },
    {
      ...folderChange,
      find: (folderId) => findFolderTree((folders) => folders.every(({ id }) => id !== folderId)),
      // The folder's chats went with it.
      onSuccess: async (tree, folderId, _snapshot, { client }) => {
        const folders = client.getQueryData(QO.ChatFolders.queryKey)?.data.tree;
        const { chats = [] } = folders?.find(({ id }) => id === folderId) ?? {};
        for (const { id } of chats) forgetDeletedChat(client, id);
        await writeFolderTree(client, tree);
        void refresh(client, QOI.ChatHistory.queryKey, QO.PinnedChats.queryKey, chatSearches());
      },
    },
  ),
  FolderMove: define((move: FolderMove) => updateFolderTree(folderMoveBody(move)), {
    ...folderChange,
    find: ({ chatId, to }) => findFolderTree((folders) => folderOf(chatId, folders)?.id === to),
    onSuccess: (tree, _move, _snapshot, { client }) => writeFolderTree(client, tree),
  }),
  FolderRename: define(
    ({ folderId, name }: { folderId: string; name: string }) =>
      updateFolderTree({ action: "update-folder-name", folderId, newName: name, type }),
    {
      ...folderChange,
      find: ({ folderId, name }) =>
        findFolderTree((folders) => folders.some((folder) => folder.id === folderId && folder.name === name)),
      onSuccess: (tree, _variables, _snapshot, { client }) => writeFolderTree(client, tree),
    },
  ),
};
