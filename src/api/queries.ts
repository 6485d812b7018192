import { queryOptions, skipToken, type InfiniteData, type QueryClient, type QueryKey } from "@tanstack/react-query";

import type {
  FolderTree,
  GetV1ProjectsInvitationsListResponse,
  GetV1UserFoldersGetPinnedChatsResponse,
  GetV2ProjectsIdResponse,
  GetV2ProjectsResponse,
} from "./generated/types.gen";
import { fetchModels } from "./models";
import {
  getV1ProjectsInvitationsListOptions,
  getV1ProjectsMembersListOptions,
  getV1ProjectsMembersListTeamMembersOptions,
  getV1ProjectsPermissionsListOptions,
  getV1ProjectsSharingStatusOptions,
  getV1UserFoldersGetPinnedChatsOptions,
  getV1UserHistoryChatIdOptions,
  getV1UserStatusOptions,
  getV2ProjectsIdOptions,
  getV2UserSettingsOptions,
  postV1UserFoldersListFolderTreeOptions,
  postV1UserHistorySearchOptions,
} from "./operations";
import type * as operations from "./operations";
import { suggestProjectFromChat } from "./project-details";

const MINUTE = 60_000;

/** The cache holds whole responses; screens get their `data`. */
const payloadOf = <Payload>({ data }: { data: Payload }): Payload => data;

/**
 * Query options: everything that screens read from the server. Members without arguments are getters, because each key
 * contains the server's address, which the user can change: a stored one would send the token to the old server.
 */
export const QO = {
  ChatSearch(searchQuery = "") {
    const options = postV1UserHistorySearchOptions({ body: { limit: 10, searchQuery } });
    return queryOptions({
      ...options,
      queryFn: searchQuery ? options.queryFn : skipToken,
      select: ({ data }) => data.history,
    });
  },
  get ChatFolders() {
    return queryOptions({
      ...postV1UserFoldersListFolderTreeOptions({ body: { type: "chats" } }),
      select: foldersOf,
    });
  },
  ChatHistoryById: (chatId: string) =>
    queryOptions({
      ...getV1UserHistoryChatIdOptions({ path: { chatId } }),
      select: payloadOf,
      staleTime: 10 * MINUTE,
      retry: false,
    }),
  /** Holds the title of the open chat when no loaded list contains the chat any more. */
  ChatTitle: (chatId = "") => queryOptions<string>({ queryKey: ["chatTitle", chatId], queryFn: skipToken }),
  ModelCatalog: queryOptions({ queryKey: ["zephalModels"], queryFn: fetchModels, staleTime: 10 * MINUTE }),
  get PinnedChats() {
    return queryOptions({ ...getV1UserFoldersGetPinnedChatsOptions(), select: pinnedChatsOf });
  },
  ProjectById: (id: string) =>
    queryOptions({
      ...getV2ProjectsIdOptions({ path: { id } }),
      select: ({ data }) => data.project,
      staleTime: 10 * MINUTE,
    }),
  get ProjectInvitations() {
    return queryOptions({ ...getV1ProjectsInvitationsListOptions(), select: invitationsOf });
  },
  ProjectMembers: (projectId: string) =>
    queryOptions({
      ...getV1ProjectsMembersListOptions({ query: { projectId } }),
      select: ({ data }) => data.members,
    }),
  ProjectPermissions: (projectId: string) =>
    queryOptions({
      ...getV1ProjectsPermissionsListOptions({ query: { projectId } }),
      select: payloadOf,
      staleTime: 5 * MINUTE,
    }),
  ProjectSharing: (projectId: string) =>
    queryOptions({ ...getV1ProjectsSharingStatusOptions({ query: { projectId } }), select: payloadOf }),
  ProjectSuggestion: (chatId: string, messageId?: string) =>
    queryOptions({
      queryKey: ["projectFromChat", chatId, messageId],
      queryFn: messageId ? () => suggestProjectFromChat(chatId, messageId) : skipToken,
      staleTime: Infinity,
      retry: false,
    }),
  ProjectTeamMembers: (projectId: string) =>
    queryOptions({
      ...getV1ProjectsMembersListTeamMembersOptions({ query: { projectId } }),
      select: ({ data }) => data.members,
      staleTime: 5 * MINUTE,
      retry: false,
    }),
  get UserSettings() {
    return queryOptions({ ...getV2UserSettingsOptions(), select: payloadOf, staleTime: 10 * MINUTE });
  },
  get UserStatus() {
    return queryOptions({ ...getV1UserStatusOptions(), select: payloadOf });
  },
};

// Declared outside `QO`: React Query runs a `select` again at each render unless it is the same function.
const foldersOf = ({ data }: { data: FolderTree }) => data.tree ?? [];
const pinnedChatsOf = ({ data }: GetV1UserFoldersGetPinnedChatsResponse) => data.pinnedChatHistory;
const invitationsOf = ({ data }: GetV1ProjectsInvitationsListResponse) => data.invitations;

/** A query key that matches all cached queries of an operation whose request contains these fields. */
const entriesOf = (operation: keyof typeof operations, request: { path?: { id: string } } = {}) => [
  { _id: operation, ...request },
];

export const projectKeys = {
  /** Both lists of a project's chats; without an id, those of every project. */
  chats: (id?: string) => entriesOf("postV2ProjectsHistoryId", id === undefined ? {} : { path: { id } }),
  /** Every list of projects, whatever its filter. */
  lists: () => entriesOf("getV2Projects"),
};

/** Matches every query about projects: lists, details, chats, members, permissions. */
export const isAboutProjects = ({ queryKey: [entry] }: { queryKey: QueryKey }): boolean =>
  /Projects/.test((entry as { _id?: string })._id ?? "");

const CHAT_LISTS: ReadonlySet<string | undefined> = new Set<keyof typeof operations>([
  "getV1UserFoldersGetPinnedChats",
  "postV1UserFoldersListFolderTree",
  "postV1UserHistory",
  "postV1UserHistorySearch",
  "postV2ProjectsHistoryId",
]);

/** Matches every query whose response lists chats. */
export const isChatList = ({ queryKey: [entry] }: { queryKey: QueryKey }): boolean =>
  CHAT_LISTS.has((entry as { _id?: string })._id);

export const chatSearches = () => entriesOf("postV1UserHistorySearch");

/** A project from the loaded lists, to show until its details have loaded. */
export function projectFromLists(cache: QueryClient, id: string): GetV2ProjectsIdResponse | undefined {
  const lists = cache.getQueriesData<InfiniteData<GetV2ProjectsResponse>>({ queryKey: projectKeys.lists() });
  const pages = lists.flatMap(([, list]) => list?.pages ?? []);
  const project = pages.flatMap(({ data }) => data.projects).find((candidate) => candidate.id === id);
  return project && { data: { project, memory: null } };
}
