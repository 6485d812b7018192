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

/** The cache keeps whole answers; readers get the payload. */
const payloadOf = <Payload>({ data }: { data: Payload }): Payload => data;

/**
 * Query options: what screens read from the service, each with its key. Members without arguments are made anew at each
 * read too: a key holds the address of the service, to which the user's token then goes.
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
  /** Of a chat on screen that no loaded list holds any more. */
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

// A selection runs again at each drawing unless it is the same function.
const foldersOf = ({ data }: { data: FolderTree }) => (Array.isArray(data.tree) ? data.tree : []);
const pinnedChatsOf = ({ data }: GetV1UserFoldersGetPinnedChatsResponse) => data.pinnedChatHistory;
const invitationsOf = ({ data }: GetV1ProjectsInvitationsListResponse) => data.invitations;

/** Names every cached entry of an operation whose request holds at least these fields. */
const entriesOf = (operation: keyof typeof operations, request: { path?: { id: string } } = {}) => [
  { _id: operation, ...request },
];

export const projectKeys = {
  /** Both lists of a project's chats; without an id, those of every project. */
  chats: (id?: string) => entriesOf("postV2ProjectsHistoryId", id === undefined ? {} : { path: { id } }),
  /** Every list of projects, whatever its filter. */
  lists: () => entriesOf("getV2Projects"),
};

/** Picks all that is known of projects: lists, records, chats, people, rights. */
export const isAboutProjects = ({ queryKey: [entry] }: { queryKey: QueryKey }): boolean =>
  /Projects/.test((entry as { _id?: string })._id ?? "");

const CHAT_LISTS: ReadonlySet<string | undefined> = new Set<keyof typeof operations>([
  "getV1UserFoldersGetPinnedChats",
  "postV1UserFoldersListFolderTree",
  "postV1UserHistory",
  "postV1UserHistorySearch",
  "postV2ProjectsHistoryId",
]);

/** Picks every list that names chats. */
export const isChatList = ({ queryKey: [entry] }: { queryKey: QueryKey }): boolean =>
  CHAT_LISTS.has((entry as { _id?: string })._id);

export const chatSearches = () => entriesOf("postV1UserHistorySearch");

/** A project as the loaded lists have it, to show until its own record arrives. */
export function projectFromLists(cache: QueryClient, id: string): GetV2ProjectsIdResponse | undefined {
  const lists = cache.getQueriesData<InfiniteData<GetV2ProjectsResponse>>({ queryKey: projectKeys.lists() });
  const pages = lists.flatMap(([, list]) => list?.pages ?? []);
  const project = pages.flatMap(({ data }) => data.projects).find((candidate) => candidate.id === id);
  return project && { data: { project, memory: null } };
}
