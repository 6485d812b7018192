import type { MutationFunction, MutationFunctionContext, QueryClient } from "@tanstack/react-query";

import { deleteProjectAttachment } from "../attachments";
import type { IdOrObject } from "../generated/types.gen";
import {
  deleteV1ProjectsChatChatId,
  deleteV1ProjectsChatChatIdMutation,
  deleteV1ProjectsIdMutation,
  getV2ProjectsId,
  postV1ProjectsChatForkMutation,
  postV1ProjectsChatRenameMutation,
  postV1ProjectsChatShareMutation,
  postV1ProjectsChatUnshareMutation,
  postV1ProjectsDeleteChatsInBulkMutation,
  postV1ProjectsForkMutation,
  postV1ProjectsInvitationsAcceptMutation,
  postV1ProjectsInvitationsDismissMutation,
  postV1ProjectsInvitationsResendMutation,
  postV1ProjectsMembersInviteMutation,
  postV1ProjectsMembersRemoveMutation,
  postV1ProjectsMembersUpdateMutation,
  postV1ProjectsSharingPublicMutation,
  postV1ProjectsSharingUpdateMutation,
  postV2ProjectsIdReindexFilesMutation,
} from "../operations";
import { QOI } from "../paged-queries";
import {
  convertChatToProject,
  createProject,
  isMadeWith,
  updateProjectDetails,
  type ProjectDetails,
} from "../project-details";
import { chatSearches, projectKeys, QO } from "../queries";
import type { Project, ProjectChatTab } from "../records";
import { LONG_REQUEST } from "../send-as-user";
import { defineChatChange } from "./define-chat-change";
import {
  freshQuery,
  createOnce,
  defineMutation,
  defineDeletion,
  deleteEach,
  deleteTogether,
  isGone,
  sendOperation,
  unlessGone,
} from "./define-mutation";

const recordOf = (projectId: string) => QO.ProjectById(projectId).queryKey;
const membersOf = (projectId: string) => [QO.ProjectMembers(projectId).queryKey, recordOf(projectId)];
const sharingOf = (projectId: string) => [QO.ProjectSharing(projectId).queryKey, recordOf(projectId)];
const projectLists = () => ({ queryKey: projectKeys.lists() });

const idOf = (item: IdOrObject) => (typeof item === "string" ? item : item.id);

async function loadProject(id: string): Promise<Project> {
  return (await getV2ProjectsId({ path: { id }, throwOnError: true })).data.data.project;
}

const loadProjects = async (client: QueryClient) => client.infiniteQuery(await freshQuery(client, QOI.Projects()));

const loadChats = async (client: QueryClient, projectId: string, tab: ProjectChatTab) =>
  (await client.infiniteQuery(await freshQuery(client, QOI.ProjectChats(projectId, tab)))).threads;

const loadMembers = async (client: QueryClient, projectId: string) =>
  client.query(await freshQuery(client, QO.ProjectMembers(projectId)));

/** Finds what the server has made, whose id isn't known. Other items may be new too, so `isMade` compares contents. */
const findNew = <Item extends { id: string }>(
  now: readonly Item[],
  before: readonly Item[] | undefined,
  isMade: (item: Item) => boolean,
) => before && now.find((item) => isMade(item) && before.every(({ id }) => id !== item.id));

function makeProject<Result>(
  client: QueryClient,
  details: ProjectDetails | { name: string; copyOf: string },
  create: () => Promise<Result>,
  resultOf: (project: Project) => Result,
): Promise<Result> {
  const before = client.getQueryData(QOI.Projects().queryKey)?.pages.flatMap(({ data }) => data.projects);
  return createOnce(["project", details], create, async () => {
    const { description = "" } = "copyOf" in details ? await loadProject(details.copyOf) : details;
    const made = findNew(await loadProjects(client), before, isMadeWith({ name: details.name, description }));
    return made && resultOf(made);
  });
}

type MemberChange = { projectId: string; userId: string };

const roleOf = ({ body: { projectId }, email }: { body: MemberChange; email: string }) =>
  `role of ${email} in ${projectId}`;

/**
 * Changes a member by id. Somebody invited gets another id with their account: if the server doesn't know the id any
 * more, the address tells who is meant.
 */
const changeMember =
  <Change extends MemberChange>(send: MutationFunction<unknown, { body: Change }>) =>
  async ({ body, email }: { body: Change; email: string }, context: MutationFunctionContext): Promise<unknown> => {
    try {
      return await send({ body }, context);
    } catch (failure) {
      if (!isGone(failure)) throw failure;
      const member = (await loadMembers(context.client, body.projectId)).find((each) => each.email === email);
      if (!member) throw failure;
      return send({ body: { ...body, userId: member.id } }, context);
    }
  };

type ChatSharing = { body: { chatId: string; projectId: string } };

const shareInProject = (isShared: boolean) => ({
  isRepeatable: true,
  subjects: ({ body: { chatId } }: ChatSharing) => [`sharing of ${chatId}`],
  updates: ({ body: { chatId, projectId } }: ChatSharing) => [
    { queryKey: QOI.ProjectChats(projectId, "MY_THREADS").queryKey, changed: { id: chatId, isShared } },
    { queryKey: QOI.ProjectChats(projectId, "SHARED_THREADS").queryKey, removed: isShared ? [] : [chatId] },
  ],
});

/** The fields that a change sets, as its subjects. */
const fieldsOf = (id: string, fields: object) => Object.keys(fields).map((name) => `${name} of ${id}`);

export const projectMutations = {
  ProjectArchive: defineMutation(sendOperation(deleteV1ProjectsIdMutation()), {
    invalidates: ({ path: { id } }) => [recordOf(id), QO.ProjectPermissions(id).queryKey],
    updates: ({ path: { id } }) => ({ queryKey: projectKeys.lists(), changed: { id, archived: true } }),
    find: async ({ path: { id } }) => (await loadProject(id)).archived === true,
  }),
  ProjectAttachmentsDelete: defineDeletion(
    ({ ids, projectId }: { ids: readonly string[]; projectId: string }) =>
      deleteEach(ids, (id) => deleteProjectAttachment(id, projectId)),
    { invalidates: ({ projectId }) => [recordOf(projectId)], updates: projectLists },
  ),
  ProjectChatDelete: defineChatChange(
    unlessGone(sendOperation(deleteV1ProjectsChatChatIdMutation())),
    ({ path: { chatId } }) => [{ type: "delete", id: chatId }],
    { isUrgent: true },
  ),
  ProjectChatFork: defineMutation(
    ({ projectId, ...copy }: { body: { chatId: string }; projectId: string }, context) => {
      const { client } = context;
      const { queryKey } = QOI.ProjectChats(projectId, "MY_THREADS");
      const before = client.getQueryData(queryKey)?.pages.flatMap(({ data }) => data.threads);
      return createOnce(
        ["chat", copy],
        () => sendOperation(postV1ProjectsChatForkMutation())(copy, context),
        async () => {
          const shared = await loadChats(client, projectId, "SHARED_THREADS");
          const lastMessage = shared.find(({ id }) => id === copy.body.chatId)?.lastMessageContent;
          if (!lastMessage) return false;
          const own = await loadChats(client, projectId, "MY_THREADS");
          const made = findNew(own, before, ({ lastMessageContent }) => lastMessageContent === lastMessage);
          return made && { forkedChatId: made.id };
        },
      );
    },
    { updates: ({ projectId }) => ({ queryKey: projectKeys.chats(projectId) }) },
  ),
  ProjectChatRename: defineChatChange(
    sendOperation(postV1ProjectsChatRenameMutation()),
    ({ body: { chatId, newTitle } }) => [{ type: "rename", id: chatId, name: newTitle }],
  ),
  ProjectChatShare: defineMutation(sendOperation(postV1ProjectsChatShareMutation()), shareInProject(true)),
  ProjectChatUnshare: defineMutation(sendOperation(postV1ProjectsChatUnshareMutation()), shareInProject(false)),
  ProjectChatsDelete: defineChatChange(
    (chats: { body: { chatIds: string[]; projectId: string } }, context) =>
      deleteTogether(
        chats.body.chatIds,
        () => sendOperation(postV1ProjectsDeleteChatsInBulkMutation())(chats, context),
        (chatId) =>
          deleteV1ProjectsChatChatId({
            path: { chatId },
            query: { projectId: chats.body.projectId },
            throwOnError: true,
          }),
      ),
    ({ body }) => body.chatIds.map((id) => ({ type: "delete", id })),
    { isUrgent: true },
  ),
  ProjectCreate: defineMutation(
    (details: ProjectDetails, { client }) =>
      makeProject(
        client,
        details,
        () => createProject(details),
        (project) => project,
      ),
    { updates: projectLists },
  ),
  ProjectFork: defineMutation(
    (copy: { body: { newName: string; projectId: string } }, context) =>
      makeProject(
        context.client,
        { name: copy.body.newName, copyOf: copy.body.projectId },
        () => sendOperation(postV1ProjectsForkMutation(LONG_REQUEST))(copy, context),
        ({ id }) => ({ newProjectId: id }),
      ),
    { updates: projectLists },
  ),
  ProjectFromChat: defineMutation(convertChatToProject, {
    updates: projectLists,
    // The chat is now part of the project, and no longer in the lists of other chats.
    invalidates: () => [QOI.ChatHistory.queryKey, QO.PinnedChats.queryKey, QO.ChatFolders.queryKey, chatSearches()],
    find: async ({ sourceChatId }, { client }) => {
      const projects = await loadProjects(client);
      return projects.find(({ chats = [] }) => chats.some((chat) => idOf(chat) === sourceChatId));
    },
  }),
  ProjectInvitationAccept: defineMutation(sendOperation(postV1ProjectsInvitationsAcceptMutation()), {
    invalidates: () => [QO.ProjectInvitations.queryKey],
    updates: projectLists,
    find: async ({ body: { invitationId, projectId } }, { client }) => {
      const open = await client.query(await freshQuery(client, QO.ProjectInvitations));
      if (open.some((invitation) => invitation.invitationId === invitationId)) return false;
      // Without an invitation, a published project can be loaded too, but gives the user no role.
      const project = await loadProject(projectId);
      return project.userRole && project;
    },
  }),
  ProjectInvitationDismiss: defineDeletion(sendOperation(postV1ProjectsInvitationsDismissMutation()), {
    invalidates: () => [QO.ProjectInvitations.queryKey],
    updates: projectLists,
  }),
  ProjectInvitationResend: defineMutation(sendOperation(postV1ProjectsInvitationsResendMutation())),
  ProjectMemberInvite: defineMutation(sendOperation(postV1ProjectsMembersInviteMutation()), {
    invalidates: ({ body: { projectId } }) => membersOf(projectId),
    find: async ({ body: { projectId, invitations } }, { client }) => {
      const members = await loadMembers(client, projectId);
      if (invitations.type === "WHOLE_TEAM") {
        const team = await client.query(await freshQuery(client, QO.ProjectTeamMembers(projectId)));
        return team.every((person) => members.some(({ id }) => id === idOf(person)));
      }
      const invited = new Set(members.map(({ email }) => email.toLowerCase()));
      return invitations.emails.every((email) => invited.has(email.toLowerCase()));
    },
  }),
  ProjectMemberRemove: defineMutation(changeMember(sendOperation(postV1ProjectsMembersRemoveMutation())), {
    subjects: (member) => [roleOf(member), `removal, ${roleOf(member)}`],
    invalidates: ({ body: { projectId } }) => membersOf(projectId),
    find: async ({ body: { projectId }, email }, { client }) =>
      (await loadMembers(client, projectId)).every((member) => member.email !== email),
  }),
  ProjectMemberRole: defineMutation(changeMember(sendOperation(postV1ProjectsMembersUpdateMutation())), {
    isRepeatable: true,
    subjects: (member) => [roleOf(member)],
    invalidates: ({ body: { projectId } }) => membersOf(projectId),
  }),
  ProjectPublish: defineMutation(sendOperation(postV1ProjectsSharingPublicMutation()), {
    invalidates: ({ body: { projectId } }) => sharingOf(projectId),
    find: async ({ body: { projectId } }, { client }) =>
      (await client.query(await freshQuery(client, QO.ProjectSharing(projectId)))).isPubliclyAccessible,
  }),
  ProjectReindex: defineMutation(sendOperation(postV2ProjectsIdReindexFilesMutation()), {
    invalidates: ({ path: { id } }) => [recordOf(id)],
    updates: projectLists,
    find: async ({ path: { id } }) => (await loadProject(id)).fileIndexStatus !== "REQUIRED" && { status: "STARTED" },
  }),
  ProjectSharingUpdate: defineMutation(sendOperation(postV1ProjectsSharingUpdateMutation()), {
    isRepeatable: true,
    subjects: ({ body: { projectId, ...wished } }) => fieldsOf(projectId, wished),
    invalidates: ({ body: { projectId } }) => sharingOf(projectId),
  }),
  ProjectUpdate: defineMutation(updateProjectDetails, {
    isRepeatable: true,
    subjects: ({ id, ...wished }) => fieldsOf(id, wished),
    invalidates: ({ id }) => [recordOf(id)],
    updates: (changed) => ({ queryKey: projectKeys.lists(), changed }),
  }),
};
