/*
 * Serves projects: their list, details, sharing settings and the chats inside them. Most handlers
 * first get the project from projectFor, which checks access, then change the record in place in
 * the shared state. Chats are not stored in a project; they point to it by projectId, so chatsIn
 * gathers them from all chats. Chat lookups and deletion come from the history area, so both areas
 * follow the same rules.
 */
import { randomUUID } from "node:crypto";

import type * as api from "../../src/api/generated/types.gen.ts";
import type { AddOperation } from "../api.ts";
import type { Chat, User, ProjectRecord, State } from "../state.ts";
import {
  changeableChat,
  deleteChat,
  removeFromLists,
  newestFirst,
  ownChat,
  personalChat,
  readableChat,
  textOf,
} from "./history.ts";
import { emailOf, permissionsOf, projectFor, roleIn } from "./project-access.ts";
import { memberList } from "./project-members.ts";

/**
 * Takes the chats of all members, shared or not; callers narrow the result where that matters.
 */
const chatsIn = (state: State, { id }: ProjectRecord) =>
  newestFirst([...state.chats.values()].filter(({ projectId }) => projectId === id));

/**
 * Built afresh from the state at each call, so handlers must make their changes before calling it.
 * Chats are given by id alone, and userRole is undefined for a visitor without a role.
 */
export const projectResponse = (state: State, me: User, project: ProjectRecord): api.Project => ({
  id: project.id,
  name: project.name,
  description: project.description,
  symbol: project.symbol,
  systemPrompt: project.systemPrompt,
  updatedAt: project.updatedAt,
  archived: project.isArchived,
  visibilityStatus: visibilityOf(project),
  status: project.isDraft ? "PENDING" : "ACTIVE",
  userRole: roleIn(state, me, project),
  members: memberList(state, project),
  chats: chatsIn(state, project).map(({ id }) => ({ id })),
  drives: [{ folders: [{ attachments: project.files }] }],
  fileIndexStatus: project.hasUnreadFiles ? "REQUIRED" : "COMPLETED",
});

/**
 * Being public outweighs the number of members. Pending invitations count as members: an owner and
 * one invited person make 2, which is SHARED.
 */
export const visibilityOf = ({ isPublic, members }: ProjectRecord) =>
  isPublic ? "PUBLIC" : members.length > 1 ? "SHARED" : "PRIVATE";

/**
 * Stores the project in the state before returning it, so callers must finish their own checks
 * first. An id that is already in use would replace that project.
 */
export function newProject(
  state: State,
  me: User,
  details: api.PostV1ProjectsCreateData["body"],
  id: string = randomUUID(),
): ProjectRecord {
  // The owner is recorded twice: ownerId serves the list filters, while the OWNER entry in members
  // is what gives permissions through roleIn.
  const project: ProjectRecord = {
    id,
    ownerId: me.id,
    name: details.name,
    description: details.description,
    symbol: details.symbol,
    systemPrompt: details.systemPrompt,
    updatedAt: Date.now(),
    isArchived: false,
    isDraft: false,
    isPublic: false,
    includesChats: false,
    allowsForking: false,
    allowsSearchIndexing: false,
    members: [{ email: emailOf(state, me), role: "OWNER" }],
    files: [],
    hasUnreadFiles: false,
  };
  state.projects.set(project.id, project);
  return project;
}

const SELECTED: Readonly<Record<api.ProjectFilter, (project: ProjectRecord, me: User) => boolean>> = {
  ALL: () => true,
  MY: (project, me) => project.ownerId === me.id,
  // Covers projects of others and the user's own with more than one member, so a project can
  // appear under both MY and SHARED.
  SHARED: (project, me) => project.ownerId !== me.id || project.members.length > 1,
  PUBLISHED: (project) => project.isPublic,
  ARCHIVED: (project) => project.isArchived,
};

/**
 * The type follows the requested tab, not the owner: a user's own shared chat is OWNED in one tab
 * and SHARED in the other, with isOwnedByCurrentUser true in both. The last message is undefined
 * for an empty thread.
 */
const projectChat = (me: User, chat: Chat, tab: api.ProjectChatTab): api.ProjectChat => ({
  id: chat.id,
  title: chat.title,
  updatedAt: chat.updatedAt,
  type: tab === "MY_THREADS" ? "OWNED" : "SHARED",
  isShared: Boolean(chat.isShared),
  isOwnedByCurrentUser: chat.ownerId === me.id,
  lastMessageContent: Object.values(chat.thread).map(textOf).at(-1),
});

function suggestion(chat: Chat): api.ProjectSuggestion {
  // Counts only the user's messages. One gives "1 question with its answer"; none gives "0
  // questions with answers".
  const prompts = Object.values(chat.thread).filter(({ role }) => role === "user");
  const questions = prompts.length === 1 ? "1 question with its answer" : `${prompts.length} questions with answers`;
  // Lowers the first letter so that the title fits mid-sentence: "Baking bread" becomes "baking
  // bread". A title that starts with a letter outside A to Z stays as it is, since \w does not
  // match it.
  const subject = (chat.title || "this chat").replace(/^\w/, (letter) => letter.toLowerCase());
  return {
    title: chat.title,
    description: `Everything about ${subject}: ${questions} so far.`,
  };
}

export function projectsArea(on: AddOperation) {
  on<api.GetV2ProjectsData, api.GetV2ProjectsResponses>("GET", "/v2/projects", ({ state, me, query }) => {
    const term = query.searchQuery?.trim().toLowerCase() ?? "";
    // A missing or unknown filter falls back to ALL.
    const isSelected = SELECTED[query.filter as api.ProjectFilter] ?? SELECTED.ALL;
    // Only projects where the user holds a role are listed. Public projects of others and open
    // invitations are left out, and an empty term matches every name.
    const projects = newestFirst(state.projects.values()).filter(
      (project) => roleIn(state, me, project) && isSelected(project, me) && project.name.toLowerCase().includes(term),
    );
    // Query values arrive as text, hence Number. Page 2 with a limit of 20 gives an end of 40 and
    // takes the projects at 20 to 39.
    const end = Number(query.page) * Number(query.limit);
    return { projects: projects.slice(end - Number(query.limit), end).map((each) => projectResponse(state, me, each)) };
  });

  on<api.GetV2ProjectsIdData, api.GetV2ProjectsIdResponses>("GET", "/v2/projects/{id}", ({ state, me, path }) => ({
    project: projectResponse(state, me, projectFor(state, me, path.id)),
  }));

  on<api.PostV1ProjectsCreateData, api.PostV1ProjectsCreateResponses>(
    "POST",
    "/v1/projects/create",
    ({ state, me, body }) => projectResponse(state, me, newProject(state, me, body)),
  );

  on<api.PostV1ProjectsUpdateData, api.PostV1ProjectsUpdateResponses>(
    "POST",
    "/v1/projects/update",
    ({ state, me, body: { id, ...details } }) => {
      const project = projectFor(state, me, id, "EDIT_PROJECT");
      // Changes the stored project itself. The new time is assigned last, so it wins over anything
      // in the details and moves the project to the top of the list.
      return { project: projectResponse(state, me, Object.assign(project, details, { updatedAt: Date.now() })) };
    },
  );

  // An archived project stays readable.
  on<api.DeleteV1ProjectsIdData, api.DeleteV1ProjectsIdResponses>("DELETE", "/v1/projects/{id}", (call) => {
    // Only sets the flag; members, files and chats stay. A second call fails with
    // PROJECT_ARCHIVED, since DELETE_PROJECT is refused in an archived project.
    projectFor(call.state, call.me, call.path.id, "DELETE_PROJECT").isArchived = true;
  });

  on<api.PostV1ProjectsForkData, api.PostV1ProjectsForkResponses>(
    "POST",
    "/v1/projects/fork",
    ({ state, me, body }) => {
      const { description, symbol, systemPrompt, files } = projectFor(state, me, body.projectId);
      // The user becomes the owner of a new private project. Members, chats and sharing settings
      // of the source are not carried over.
      const copy = newProject(state, me, { name: body.newName, description, symbol, systemPrompt });
      // A deep copy, so that later changes to the files of one project do not show in the other.
      copy.files = structuredClone(files);
      return { newProjectId: copy.id };
    },
  );

  on<api.PostV1ProjectsGenerateChatConversionMetadataData, api.PostV1ProjectsGenerateChatConversionMetadataResponses>(
    "POST",
    "/v1/projects/generate-chat-conversion-metadata",
    ({ state, me, body }) => suggestion(personalChat(state, me, body.sourceChatId)),
  );

  on<api.PostV1ProjectsConvertChatData, api.PostV1ProjectsConvertChatResponses>(
    "POST",
    "/v1/projects/convert-chat",
    ({ state, me, body: { sourceChatId, ...details } }) => {
      // Looked up before the project is made, so a failed lookup leaves no empty project behind. A
      // chat that is already in a project counts as not found.
      const chat = personalChat(state, me, sourceChatId);
      const project = newProject(state, me, details);
      // Setting projectId takes the chat out of the drawer's history. It must then leave pins and
      // folders, which hold no project chats, and the response below already lists it in the
      // project.
      chat.projectId = project.id;
      removeFromLists(state, chat);
      return { project: projectResponse(state, me, project) };
    },
  );

  on<api.PostV2ProjectsIdReindexFilesData, api.PostV2ProjectsIdReindexFilesResponses>(
    "POST",
    "/v2/projects/{id}/reindex-files",
    ({ state, me, path }) => {
      const project = projectFor(state, me, path.id, "ADD_KNOWLEDGE");
      // Read before the flag is cleared. A first call after new files answers STARTED, the next
      // UP_TO_DATE.
      const status = project.hasUnreadFiles ? "STARTED" : "UP_TO_DATE";
      project.hasUnreadFiles = false;
      return { status };
    },
  );

  on<api.GetV1ProjectsPermissionsListData, api.GetV1ProjectsPermissionsListResponses>(
    "GET",
    "/v1/projects/permissions/list",
    ({ state, me, query }) => ({
      permissions: permissionsOf(roleIn(state, me, projectFor(state, me, query.projectId))),
    }),
  );

  on<api.GetV1ProjectsSharingStatusData, api.GetV1ProjectsSharingStatusResponses>(
    "GET",
    "/v1/projects/sharing/status",
    ({ state, me, query }) => {
      const project = projectFor(state, me, query.projectId);
      return {
        isPubliclyAccessible: project.isPublic,
        visibilityStatus: visibilityOf(project),
        allowForking: project.allowsForking,
        allowSearchIndexing: project.allowsSearchIndexing,
      };
    },
  );

  on<api.PostV1ProjectsSharingPublicData, api.PostV1ProjectsSharingPublicResponses>(
    "POST",
    "/v1/projects/sharing/public",
    ({ state, me, body }) => {
      const project = projectFor(state, me, body.projectId, "PUBLISH_PROJECT");
      // Publishes the project and sets includesChats anew each time. The update call below leaves
      // that setting alone.
      Object.assign(project, { isPublic: true, includesChats: body.includeChats });
    },
  );

  on<api.PostV1ProjectsSharingUpdateData, api.PostV1ProjectsSharingUpdateResponses>(
    "POST",
    "/v1/projects/sharing/update",
    ({ state, me, body }) => {
      const project = projectFor(state, me, body.projectId, "PUBLISH_PROJECT");
      // A value left out keeps the current setting, while an explicit false is applied, which ||
      // would not do.
      project.isPublic = body.isPubliclyAccessible ?? project.isPublic;
      project.allowsForking = body.allowForking ?? project.allowsForking;
      project.allowsSearchIndexing = body.allowSearchIndexing ?? project.allowsSearchIndexing;
    },
  );
}

export function projectChatsArea(on: AddOperation) {
  on<api.PostV2ProjectsHistoryIdData, api.PostV2ProjectsHistoryIdResponses>(
    "POST",
    "/v2/projects/history/{id}",
    ({ state, me, path, body: { limit, offset, tab } }) => {
      const chats = chatsIn(state, projectFor(state, me, path.id));
      // Both lists are built whatever the tab, since the counts cover both. A user's own shared
      // chat is in each of them.
      const lists = {
        MY_THREADS: chats.filter(({ ownerId }) => ownerId === me.id),
        SHARED_THREADS: chats.filter(({ isShared }) => isShared),
      };
      // Offsets count chats, not pages. With 45 chats, offset 20 and limit 20, 40 is below 45 and
      // hasMore is true; with 40 chats it is false.
      return {
        threads: lists[tab].slice(offset, offset + limit).map((chat) => projectChat(me, chat, tab)),
        counts: { my_threads: lists.MY_THREADS.length, shared_threads: lists.SHARED_THREADS.length },
        pagination: { hasMore: offset + limit < lists[tab].length, offset, limit },
      };
    },
  );

  on<api.DeleteV1ProjectsChatChatIdData, api.DeleteV1ProjectsChatChatIdResponses>(
    "DELETE",
    "/v1/projects/chat/{chatId}",
    ({ state, me, path, query }) => {
      projectFor(state, me, query.projectId, "DELETE_CHATS");
      deleteChat(state, ownChat(state, me, path.chatId));
    },
  );

  on<api.PostV1ProjectsDeleteChatsInBulkData, api.PostV1ProjectsDeleteChatsInBulkResponses>(
    "POST",
    "/v1/projects/delete-chats-in-bulk",
    ({ state, me, body }) => {
      projectFor(state, me, body.projectId, "DELETE_CHATS");
      // Finds all chats before deleting the first, so one unknown id fails the call with nothing
      // deleted. An id given twice does no harm, as the second deletion finds nothing to remove.
      const chats = body.chatIds.map((chatId) => ownChat(state, me, chatId));
      chats.forEach((chat) => deleteChat(state, chat));
    },
  );

  on<api.PostV1ProjectsChatRenameData, api.PostV1ProjectsChatRenameResponses>(
    "POST",
    "/v1/projects/chat/rename",
    ({ state, me, body }) => {
      // Passes no permission, yet a chat in an archived project is still refused. The chat's
      // updatedAt is unchanged, so it keeps its place in the lists.
      changeableChat(state, me, body.chatId).title = body.newTitle;
    },
  );

  on<api.PostV1ProjectsChatShareData, api.PostV1ProjectsChatShareResponses>(
    "POST",
    "/v1/projects/chat/share",
    ({ state, me, body }) => {
      projectFor(state, me, body.projectId, "SHARE_CHAT");
      // Sharing lets others who can see the project read the chat, as isReadable checks this flag.
      // Only the chat's owner can set it.
      ownChat(state, me, body.chatId).isShared = true;
    },
  );

  on<api.PostV1ProjectsChatUnshareData, api.PostV1ProjectsChatUnshareResponses>(
    "POST",
    "/v1/projects/chat/unshare",
    ({ state, me, body }) => {
      projectFor(state, me, body.projectId, "SHARE_CHAT");
      ownChat(state, me, body.chatId).isShared = false;
    },
  );

  on<api.PostV1ProjectsChatForkData, api.PostV1ProjectsChatForkResponses>(
    "POST",
    "/v1/projects/chat/fork",
    ({ state, me, body }) => {
      const chat = readableChat(state, me, body.chatId);
      const id = randomUUID();
      // The fields after the spread replace those of the source. The projectId is kept, so the
      // copy of a project chat stays in that project, unshared and owned by the user who forked
      // it.
      const copy = { ...structuredClone(chat), id, ownerId: me.id, updatedAt: Date.now(), isShared: false };
      state.chats.set(id, copy);
      return { forkedChatId: id };
    },
  );
}
