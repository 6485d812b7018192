/*
 * Manages the links by which users share chats and crafts. Each link is a record in the state with
 * its own id and owner, and it holds what was shared, not a reference to a live chat. Lists and
 * deletions go through ownedBy, so a link of somebody else is reported the same way as one that
 * does not exist.
 */
import { randomUUID } from "node:crypto";

import type * as api from "../../src/api/generated/types.gen.ts";
import { type AddOperation, found } from "../api.ts";
import type { User } from "../state.ts";
import { newestFirst, ownChat } from "./history.ts";

/**
 * Pages count from 1. With 15 items and a limit of 10, page 2 takes the last 5, and hasMore is
 * false because 20 is not below 15.
 */
const pageOf = <Item>(items: readonly Item[], limit: number, page: number) => ({
  items: items.slice((page - 1) * limit, page * limit),
  hasMore: page * limit < items.length,
});

/**
 * Returns the newest first, which also decides which record a find on the result meets first.
 */
const ownedBy = <Item extends { ownerId: string; updatedAt: number }>({ id }: User, items: Iterable<Item>) =>
  newestFirst(items).filter(({ ownerId }) => ownerId === id);

export function sharedLinksArea(on: AddOperation) {
  // Sharing a chat again keeps its link and updates the copy behind it.
  on<api.PostV1UserShareChatData, api.PostV1UserShareChatResponses>(
    "POST",
    "/v1/user/shareChat",
    ({ state, me, body }) => {
      const { id: chatId, thread } = ownChat(state, me, body.chatId);
      const earlier = [...state.sharedChats.values()].find((shared) => shared.chatId === chatId);
      // Reusing the earlier id makes the set below replace that record, so one chat never gets a
      // second link here.
      const id = earlier?.id ?? randomUUID();
      // The deep copy freezes the thread as it is now. Later messages stay out of the link until
      // the chat is shared again.
      const copy = { id, ownerId: me.id, chatId, title: body.chatTitle, thread: structuredClone(thread) };
      state.sharedChats.set(id, { ...copy, updatedAt: Date.now() });
      return { sharedChatId: id };
    },
  );

  on<api.PostV1UserShareChatHistoryData, api.PostV1UserShareChatHistoryResponses>(
    "POST",
    "/v1/user/shareChat/history",
    ({ state, me, body: { limit, page } }) => {
      const { items, hasMore } = pageOf(ownedBy(me, state.sharedChats.values()), limit, page);
      // The chatId sent here is the id of the link, not of the chat it was made from. It is the id
      // the delete call expects.
      return { history: items.map(({ id, title, updatedAt }) => ({ chatId: id, title, updatedAt })), hasMore };
    },
  );

  on<api.DeleteV1UserShareChatSharedChatIdData, api.DeleteV1UserShareChatSharedChatIdResponses>(
    "DELETE",
    "/v1/user/shareChat/{sharedChatId}",
    ({ state, me, path }) => {
      const shared = ownedBy(me, state.sharedChats.values()).find(({ id }) => id === path.sharedChatId);
      state.sharedChats.delete(found(shared, "SHARED_CHAT_NOT_FOUND", "shared chat").id);
    },
  );

  on<api.GetV1UserCraftsManageData, api.GetV1UserCraftsManageResponses>(
    "GET",
    "/v1/user/crafts/manage",
    ({ state, me, query }) => {
      const shared = ownedBy(me, state.sharedCrafts.values());
      // Limit and page come from the query as text, so they must become numbers before the page is
      // computed.
      const { items, hasMore } = pageOf(shared, Number(query.limit), Number(query.page));
      return {
        crafts: items.map(({ id, updatedAt, craft }) => ({ id, updatedAt, craft })),
        pagination: { hasNextPage: hasMore },
      };
    },
  );

  // A 404 tells the client that the craft has not been shared yet.
  on<api.GetV1UserCraftsCheckData, api.GetV1UserCraftsCheckResponses>(
    "GET",
    "/v1/user/crafts/check",
    ({ state, me, query }) => {
      // The index is stored as a number but arrives as text, so without Number the strict
      // comparison would never match. If a craft was shared more than once, the newest link is
      // found.
      const shared = ownedBy(me, state.sharedCrafts.values()).find(
        ({ messageId, index }) => messageId === query.messageId && index === Number(query.index),
      );
      return { id: found(shared, "SHARED_CRAFT_NOT_FOUND", "shared craft").id };
    },
  );

  on<api.PostV1UserCraftsShareData, api.PostV1UserCraftsShareResponses>(
    "POST",
    "/v1/user/crafts/share",
    ({ state, me, body: { messageId, index, craft } }) => {
      // Unlike a chat, a craft gets a new link each time it is shared, and the earlier ones
      // remain.
      const id = randomUUID();
      state.sharedCrafts.set(id, { id, ownerId: me.id, messageId, index, craft, updatedAt: Date.now() });
      return { id };
    },
  );

  on<api.DeleteV1UserCraftsShareData, api.DeleteV1UserCraftsShareResponses>(
    "DELETE",
    "/v1/user/crafts/share",
    ({ state, me, query }) => {
      const shared = ownedBy(me, state.sharedCrafts.values()).find(({ id }) => id === query.id);
      state.sharedCrafts.delete(found(shared, "SHARED_CRAFT_NOT_FOUND", "shared craft").id);
    },
  );
}
