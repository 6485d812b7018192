/*
 * Sorts a user's chats into folders and keeps the list of pinned ones. Folders and pins hold only
 * chat ids, and the chats themselves stay in the server's state, where they are looked up for each
 * response. Operations that change the folders answer with the whole tree as it is afterwards, so
 * the client needs no second request.
 */
import type * as api from "../../src/api/generated/types.gen.ts";
import { type AddOperation, found } from "../api.ts";
import type { Folder, User, State } from "../state.ts";
import { changeableChat, deleteChat, historyItem, ownChat, personalChat } from "./history.ts";

/**
 * Ids whose chat is gone are left out, and the others keep their order.
 */
const chatsOf = (state: State, chatIds: readonly string[]) =>
  chatIds.flatMap((id) => state.chats.get(id) ?? []).map(historyItem);

/** Without a tree for a user without folders. */
const treeOf = (state: State, { folders }: User): api.FolderTree =>
  folders.length > 0
    ? { tree: folders.map(({ id, name, chatIds }) => ({ id, name, chats: chatsOf(state, chatIds) })) }
    : {};

/**
 * Searches the caller's own folders only, so the id of someone else's folder gets a 404 as well.
 */
const folderOf = ({ folders }: User, folderId: string): Folder =>
  found(
    folders.find(({ id }) => id === folderId),
    "NOT_FOUND",
    "folder",
  );

/**
 * Goes through all folders, and ids that are in none of them do no harm.
 */
function takeOut({ folders }: User, chatIds: readonly string[]) {
  for (const folder of folders) folder.chatIds = folder.chatIds.filter((id) => !chatIds.includes(id));
}

function putInto(folder: Folder, state: State, me: User, chatIds: readonly string[]) {
  // All chats are looked up before any is moved, so an error here leaves the folders unchanged.
  const chats = chatIds.map((chatId) => personalChat(state, me, chatId).id);
  // Taking them out first keeps a chat from standing in two folders, or twice in one. With a, b, c
  // in the folder, putting in c and x gives c, x, a, b.
  takeOut(me, chats);
  folder.chatIds.unshift(...chats);
}

function changeTree(state: State, me: User, change: api.PostV1UserFoldersUpdateFolderTreeData["body"]) {
  switch (change.action) {
    case "rename-chat":
      for (const chatId of change.itemIds) changeableChat(state, me, chatId).title = change.updatedName;
      return;
    case "update-folder-name":
      folderOf(me, change.folderId).name = change.newName;
      return;
    case "remove-from-folder":
      return takeOut(me, change.itemIds);
    case "add-to-folder":
      // Adding and moving do the same and differ only in the field that names the target. The
      // folder is looked up first, so an unknown one fails before a chat is touched.
      return putInto(folderOf(me, change.folderId), state, me, change.itemIds);
    case "move-to-folder":
      return putInto(folderOf(me, change.moveToFolderId), state, me, change.itemIds);
  }
}

export function foldersArea(on: AddOperation) {
  on<api.PostV1UserFoldersListFolderTreeData, api.PostV1UserFoldersListFolderTreeResponses>(
    "POST",
    "/v1/user/folders/list-folder-tree",
    ({ state, me }) => treeOf(state, me),
  );

  on<api.PostV1UserFoldersCreateFolderData, api.PostV1UserFoldersCreateFolderResponses>(
    "POST",
    "/v1/user/folders/create-folder",
    ({ state, me, body }) => {
      // The id comes from the client, and new folders stand first.
      me.folders.unshift({ id: body.folderId, name: body.name, chatIds: [] });
      return treeOf(state, me);
    },
  );

  on<api.PostV1UserFoldersUpdateFolderTreeData, api.PostV1UserFoldersUpdateFolderTreeResponses>(
    "POST",
    "/v1/user/folders/update-folder-tree",
    ({ state, me, body }) => {
      changeTree(state, me, body);
      return treeOf(state, me);
    },
  );

  // Deletes the folder's chats too.
  on<api.PostV1UserFoldersDeleteFolderTreeData, api.PostV1UserFoldersDeleteFolderTreeResponses>(
    "POST",
    "/v1/user/folders/delete-folder-tree",
    ({ state, me, body }) => {
      const folder = folderOf(me, body.folderId);
      // `folder` still holds the chat ids after it has left the list, and the loop below needs
      // them.
      me.folders = me.folders.filter((other) => other !== folder);
      for (const chatId of folder.chatIds) deleteChat(state, ownChat(state, me, chatId));
      return treeOf(state, me);
    },
  );

  on<api.GetV1UserFoldersGetPinnedChatsData, api.GetV1UserFoldersGetPinnedChatsResponses>(
    "GET",
    "/v1/user/folders/get-pinned-chats",
    ({ state, me }) => ({ pinnedChatHistory: chatsOf(state, me.pinnedChatIds) }),
  );

  on<api.PostV1UserFoldersPinChatData, api.PostV1UserFoldersPinChatResponses>(
    "POST",
    "/v1/user/folders/pin-chat",
    ({ state, me, body }) => {
      const { id } = personalChat(state, me, body.chatId);
      // Pinning a chat again only moves it to the front: a, b becomes b, a when b is pinned.
      me.pinnedChatIds = [id, ...me.pinnedChatIds.filter((other) => other !== id)];
    },
  );

  on<api.PostV1UserFoldersUnpinChatData, api.PostV1UserFoldersUnpinChatResponses>(
    "POST",
    "/v1/user/folders/unpin-chat",
    ({ me, body }) => {
      // Doesn't look the chat up, so the pin of a deleted chat can be removed too.
      me.pinnedChatIds = me.pinnedChatIds.filter((id) => id !== body.chatId);
    },
  );
}
