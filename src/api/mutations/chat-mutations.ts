import type { MutationFunctionContext } from "@tanstack/react-query";

import { t } from "@/i18n";
import { randomUUID } from "@/platform/device/random-uuid";

import { UserFacingError } from "../errors";
import type { FolderTreeChange } from "../generated/types.gen";
import {
  deleteV1UserHistoryChatIdMutation,
  postV1UserFoldersCreateFolder,
  postV1UserFoldersDeleteFolderTree,
  postV1UserFoldersListFolderTree,
  postV1UserFoldersPinChat,
  postV1UserFoldersUnpinChat,
  postV1UserFoldersUpdateFolderTree,
} from "../operations";
import { QOI } from "../paged-queries";
import { QO } from "../queries";
import type { ChatFolder, ChatHistoryItem } from "../records";
import { shareChat } from "../sharing";
import { defineChatChange, subjectOf } from "./define-chat-change";
import { createOnce, defineMutation, sendOperation, sendOrRepeat, unlessGone } from "./define-mutation";

const type = "chats";

/** Another device has put chats into a folder that is to be deleted. The user must see them first. */
export class UnseenChatsError extends UserFacingError {
  constructor() {
    super(t("drawer.folderHasMoreChats"));
  }
}

const updateFolders = (body: FolderTreeChange) => postV1UserFoldersUpdateFolderTree({ body, throwOnError: true });

/** The whole response, as in the query cache. */
const loadFolders = async () => (await postV1UserFoldersListFolderTree({ body: { type }, throwOnError: true })).data;

const chatIdsIn = ({ chats = [] }: Pick<ChatFolder, "chats">) => chats.map(({ id }) => id);

/** A chat's way from one folder to another. Undefined stands for no folder. */
export function folderMoveBody({ chatId, from, to }: { chatId: string; from?: string; to?: string }): FolderTreeChange {
  const itemIds = [chatId];
  if (!to) return { action: "remove-from-folder", folderId: from ?? "", itemIds, type };
  if (!from) return { action: "add-to-folder", folderId: to, itemIds, type };
  return { action: "move-to-folder", itemIds, moveFromFolderId: from, moveToFolderId: to, type };
}

type Pinning = { chat: ChatHistoryItem };
/** Undefined takes the chat out of its folder. */
type FolderMove = { chat: ChatHistoryItem; to: string | undefined };
/** `chat` will be moved into the new folder. */
type NewFolder = { name: string; chat?: ChatHistoryItem };
/** `chats` are those that the user has seen in the folder. */
type FolderDeletion = Pick<ChatFolder, "id" | "chats">;

/** The ids of new folders. As a part of the variables, they would make two folders of a double tap. */
const newIds = new WeakMap<NewFolder, string>();
function idOf(folder: NewFolder): string {
  const id = newIds.get(folder) ?? randomUUID();
  newIds.set(folder, id);
  return id;
}

const pinQueue = ({ chat }: Pinning) => [subjectOf("pin", chat.id)];

export const chatMutations = {
  ChatDelete: defineChatChange(
    unlessGone(sendOperation(deleteV1UserHistoryChatIdMutation())),
    ({ path: { chatId } }) => [{ type: "delete", id: chatId }],
    { isUrgent: true },
  ),
  ChatPin: defineChatChange(
    ({ chat }: Pinning) => postV1UserFoldersPinChat({ body: { chatId: chat.id }, throwOnError: true }),
    ({ chat }) => [{ type: "pin", id: chat.id, chat, isPinned: true }],
    { queues: pinQueue },
  ),
  ChatUnpin: defineChatChange(
    ({ chat }: Pinning) => postV1UserFoldersUnpinChat({ body: { chatId: chat.id }, throwOnError: true }),
    ({ chat }) => [{ type: "pin", id: chat.id, chat, isPinned: false }],
    { queues: pinQueue },
  ),
  ChatRename: defineChatChange(
    ({ chatId, title }: { chatId: string; title: string }) =>
      updateFolders({ action: "rename-chat", itemIds: [chatId], type, updatedName: title }),
    ({ chatId, title }) => [{ type: "rename", id: chatId, name: title }],
  ),
  ChatShare: defineMutation(({ chatId, title }: { chatId: string; title: string }) => shareChat(chatId, title), {
    // This updates the shared copy.
    isRepeatable: true,
    invalidates: () => [QOI.SharedChats.queryKey],
  }),
  /** Returns the new folder's id, and whether the chat is in it. */
  FolderCreate: defineChatChange(
    async (folder: NewFolder, context) => {
      const { name, chat } = folder;
      const folderId = idOf(folder);
      const body = { folderId, name, type } as const;
      const id = await createOnce(
        ["folder", name],
        () => postV1UserFoldersCreateFolder({ body, throwOnError: true }).then(() => folderId),
        async () => (await loadFolders()).data.tree?.some((other) => other.id === folderId) && folderId,
      );
      if (!chat) return { id, isMoved: false };
      // Not as a change of its own: it would come after a deletion of the folder that the chat leaves.
      const move = moveChat({ chat, to: id }, context);
      return { id, isMoved: await move.then(() => true).catch(() => false) };
    },
    (folder, made) => {
      const { name, chat } = folder;
      const { id, isMoved } = made ?? { id: idOf(folder), isMoved: true };
      const creation = { type: "create", id, name } as const;
      return chat && isMoved ? [creation, { type: "move", id: chat.id, chat, to: id }] : [creation];
    },
    { isRepeatable: false, subjects: ({ chat }) => (chat ? [subjectOf("move", chat.id)] : []) },
  ),
  /** Deletes a folder with its chats, and returns their ids. If the user hasn't seen all of them, nothing is deleted. */
  FolderDelete: defineChatChange(
    deleteFolder,
    (folder, deleted = chatIdsIn(folder)) => [folder.id, ...deleted].map((id) => ({ type: "delete", id })),
    { isRepeatable: false },
  ),
  FolderMove: defineChatChange(moveChat, ({ chat, to }) => [{ type: "move", id: chat.id, chat, to }]),
  FolderRename: defineChatChange(
    ({ folderId, name }: { folderId: string; name: string }) =>
      updateFolders({ action: "update-folder-name", folderId, newName: name, type }),
    ({ folderId, name }) => [{ type: "rename", id: folderId, name }],
  ),
};

function moveChat({ chat: { id }, to }: FolderMove, { client }: MutationFunctionContext) {
  const folders = client.getQueryData(QO.ChatFolders.queryKey)?.data.tree;
  const from = folders?.find((folder) => chatIdsIn(folder).includes(id));
  return updateFolders(folderMoveBody({ chatId: id, from: from?.id, to }));
}

async function deleteFolder(
  { id: folderId, ...seen }: FolderDeletion,
  { client }: MutationFunctionContext,
): Promise<string[]> {
  let chatIds: string[] = [];
  await sendOrRepeat(async () => {
    const folders = await loadFolders();
    const folder = folders.data.tree?.find(({ id }) => id === folderId);
    // It is gone if only the response to the first attempt was lost.
    if (!folder) return;
    chatIds = chatIdsIn(folder);
    if (chatIds.some((id) => !chatIdsIn(seen).includes(id))) {
      client.setQueryData(QO.ChatFolders.queryKey, folders);
      throw new UnseenChatsError();
    }
    await postV1UserFoldersDeleteFolderTree({ body: { folderId, type }, throwOnError: true });
  });
  return chatIds;
}
