/*
 * Serves the drawer's chat history and holds the chat lookups that other areas build on. Handlers
 * get the shared state and the calling user, and find a chat through ownChat, personalChat,
 * readableChat or changeableChat, which differ only in the rule a chat must pass. Deleting goes
 * through deleteChat, so that pins and folders are cleared along with the chat.
 */
import type * as api from "../../src/api/generated/types.gen.ts";
import { type AddOperation, found } from "../api.ts";
import type { Chat, User, State } from "../state.ts";
import { isReadable, projectFor, refuseArchived, type Permission } from "./project-access.ts";

export const historyItem = ({ id, title, updatedAt }: Chat): api.ChatHistoryItem => ({ id, title, updatedAt });

/**
 * Copies the items first, so the caller's array keeps its order and a Map's values() can be passed
 * directly. Items with equal times stay in the order they came in.
 */
export const newestFirst = <Item extends { updatedAt: number }>(items: Iterable<Item>): Item[] =>
  [...items].sort((a, b) => b.updatedAt - a.updatedAt);

/** The chats of the drawer, which lists none that belong to projects. */
const personalChats = (state: State, me: User) =>
  newestFirst([...state.chats.values()].filter((chat) => chat.ownerId === me.id && !chat.projectId));

/**
 * A chat that does not exist and one that fails the rule both reach found as undefined, so the
 * caller gets the same CHAT_NOT_FOUND for either.
 */
function chatThat(isAllowed: (chat: Chat) => boolean, state: State, chatId: string): Chat {
  const chat = state.chats.get(chatId);
  return found(chat && isAllowed(chat) ? chat : undefined, "CHAT_NOT_FOUND", "chat");
}

export const ownChat = (state: State, me: User, chatId: string): Chat =>
  chatThat(({ ownerId }) => ownerId === me.id, state, chatId);

export const personalChat = (state: State, me: User, chatId: string): Chat =>
  chatThat(({ ownerId, projectId }) => ownerId === me.id && !projectId, state, chatId);

/** The user's own chat. For one in a project, throws unless the project allows the change. */
export function changeableChat(state: State, me: User, chatId: string, permission?: Permission): Chat {
  const chat = ownChat(state, me, chatId);
  // With a permission such as DELETE_CHATS, projectFor refuses an archived project itself. The
  // outer call covers callers that pass no permission, such as renaming.
  if (chat.projectId) refuseArchived(projectFor(state, me, chat.projectId, permission));
  return chat;
}

/** The user's own chat, or one that another member shares in a project. */
export const readableChat = (state: State, me: User, chatId: string): Chat =>
  chatThat((chat) => isReadable(state, me, chat), state, chatId);

/** Takes a chat out of all pins and folders, which hold none that are deleted or in a project. */
export function removeFromLists(state: State, { id }: Chat) {
  // Goes through every user, not just the chat's owner, and replaces the arrays instead of editing
  // them in place.
  for (const user of state.users.values()) {
    user.pinnedChatIds = user.pinnedChatIds.filter((chatId) => chatId !== id);
    for (const folder of user.folders) folder.chatIds = folder.chatIds.filter((chatId) => chatId !== id);
  }
}

export function deleteChat(state: State, chat: Chat) {
  state.chats.delete(chat.id);
  removeFromLists(state, chat);
}

/**
 * Puts content first and then one line per contentV2 item. An item that is not TEXT leaves an
 * empty line: content "a" with a TEXT item "b" and one other item gives "a\nb\n".
 */
export const textOf = ({ content = "", contentV2 = [] }: api.HistoryMessage) =>
  [content, ...contentV2.map((item) => (item.type === "TEXT" ? (item.text ?? "") : ""))].join("\n");

export function historyArea(on: AddOperation) {
  // Pages count from 1: page 2 with a limit of 20 takes the chats at 20 to 39. A page past the end
  // gives an empty history.
  on<api.PostV1UserHistoryData, api.PostV1UserHistoryResponses>(
    "POST",
    "/v1/user/history",
    ({ state, me, body: { limit, page } }) => ({
      history: personalChats(state, me)
        .slice((page - 1) * limit, page * limit)
        .map(historyItem),
    }),
  );

  on<api.PostV1UserHistorySearchData, api.PostV1UserHistorySearchResponses>(
    "POST",
    "/v1/user/history/search",
    ({ state, me, body: { limit, searchQuery } }) => {
      // An empty query is contained in every title, so it returns all personal chats up to the
      // limit.
      const query = searchQuery.trim().toLowerCase();
      const holds = (text: string) => text.toLowerCase().includes(query);
      const chats = personalChats(state, me);
      const byTitle = chats.filter(({ title }) => holds(title));
      // Chats already found by title are left out here, so none is listed twice. Title matches
      // come before text matches even when they are older, and the limit applies to both together.
      const byText = chats.filter(
        (chat) => !byTitle.includes(chat) && Object.values(chat.thread).some((message) => holds(textOf(message))),
      );
      return { history: [...byTitle, ...byText].slice(0, limit).map(historyItem) };
    },
  );

  on<api.GetV1UserHistoryChatIdData, api.GetV1UserHistoryChatIdResponses>(
    "GET",
    "/v1/user/history/{chatId}",
    ({ state, me, path }) => ({ thread: readableChat(state, me, path.chatId).thread }),
  );

  // The permission matters only for a chat in a project; a personal chat needs no more than to be
  // the user's own.
  on<api.DeleteV1UserHistoryChatIdData, api.DeleteV1UserHistoryChatIdResponses>(
    "DELETE",
    "/v1/user/history/{chatId}",
    ({ state, me, path }) => deleteChat(state, changeableChat(state, me, path.chatId, "DELETE_CHATS")),
  );
}
