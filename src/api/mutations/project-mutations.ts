import type { MutationFunctionContext, QueryClient } from "@tanstack/react-query";

import { deleteProjectAttachment } from "../attachments";
import type { Counted } from "../generated/types.gen";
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
import { convertChatToProject, createProject, updateProjectDetails, type ProjectDetails } from "../project-details";
import { chatSearches, projectKeys, QO } from "../queries";
import type { Project } from "../records";
import { LONG_WORK } from "../send-as-user";
import { forgetDeletedChat } from "./cached-chats";
import { beginDeletion, cancelDeletion } from "./deleted-chats";
import { anew, createOnce, define, defineDeletion, deleteEach, deleteTogether, send } from "./definition";

const recordOf = (projectId: string) => QO.ProjectById(projectId).queryKey;
const membersOf = (projectId: string) => [QO.ProjectMembers(projectId).queryKey, recordOf(projectId)];
const sharingOf = (projectId: string) => [QO.ProjectSharing(projectId).queryKey, recordOf(projectId)];
const invitationLists = () => [QO.ProjectInvitations.queryKey, projectKeys.lists()];

const idOf = (counted: Counted) => (typeof counted === "string" ? counted : counted.id);

async function loadProject(id: string): Promise<Project> {
  return (await getV2ProjectsId({ path: { id }, throwOnError: true })).data.data.project;
}

const loadProjects = async (client: QueryClient) => client.infiniteQuery(await anew(client, QOI.Projects()));

/** What the server gives an id of its own can't be asked for by it: it is the one that the list didn't hold before. */
const newIn = <Item extends { id: string }>(now: readonly Item[], before: readonly Item[] | undefined) =>
  before && now.find(({ id }) => before.every((known) => known.id !== id));

function makeProject<Details extends { name: string }, Result>(
  client: QueryClient,
  details: Details,
  create: () => Promise<Result>,
  resultOf: (project: Project) => Result,
): Promise<Result> {
  const before = client.getQueryData(QOI.Projects().queryKey)?.pages.flatMap(({ data }) => data.projects);
  return createOnce(["project", details], create, async () => {
    const projects = (await loadProjects(client)).filter(({ name }) => name === details.name.trim());
    const made = newIn(projects, before);
    return made && resultOf(made);
  });
}

const shareInProject = (isShared: boolean) => ({
  alters: ({ body: { projectId } }: { body: { projectId: string } }) => [projectKeys.chats(projectId)],
  find: async (
    { body: { chatId, projectId } }: { body: { chatId: string; projectId: string } },
    { client }: MutationFunctionContext,
  ) => {
    const own = await client.infiniteQuery(await anew(client, QOI.ProjectChats(projectId, "MY_THREADS")));
    return own.threads.some((chat) => chat.id === chatId && chat.isShared === isShared);
  },
});

const renameChat = send(postV1ProjectsChatRenameMutation());

export const projectMutations = {
  ProjectArchive: define(send(deleteV1ProjectsIdMutation()), {
    alters: ({ path: { id } }) => [recordOf(id), QO.ProjectPermissions(id).queryKey],
    removes: ({ path: { id } }) => ({ queryKey: projectKeys.lists(), ids: [id] }),
    find: async ({ path: { id } }) => (await loadProject(id)).archived === true,
  }),
  ProjectAttachmentsDelete: defineDeletion(
    ({ ids, projectId }: { ids: readonly string[]; projectId: string }) =>
      deleteEach(ids, (id) => deleteProjectAttachment(id, projectId)),
    { alters: ({ projectId }) => [recordOf(projectId), projectKeys.lists()] },
  ),
  ProjectChatDelete: defineDeletion(send(deleteV1ProjectsChatChatIdMutation()), {
    onMutate: ({ path: { chatId } }) => beginDeletion([chatId]),
    onError: (_error, { path: { chatId } }) => cancelDeletion([chatId]),
    onSuccess: (_result, { path: { chatId } }, _snapshot, { client }) => forgetDeletedChat(client, chatId),
    removes: ({ path: { chatId }, query: { projectId } }) => ({
      queryKey: projectKeys.chats(projectId),
      ids: [chatId],
    }),
  }),
  ProjectChatFork: define(
    ({ projectId, ...copy }: { body: { chatId: string }; projectId: string }, context) => {
      const { client } = context;
      const list = QOI.ProjectChats(projectId, "MY_THREADS");
      const before = client.getQueryData(list.queryKey)?.pages.flatMap(({ data }) => data.threads);
      return createOnce(
        ["chat", copy],
        () => send(postV1ProjectsChatForkMutation())(copy, context),
        async () => {
          const { threads } = await client.infiniteQuery(await anew(client, list));
          const made = newIn(threads, before);
          return made && { forkedChatId: made.id };
        },
      );
    },
    { alters: () => [projectKeys.chats()] },
  ),
  ProjectChatRename: define(renameChat, {
    alters: () => [projectKeys.chats()],
    // The same title again changes nothing.
    find: (...renamed) => renameChat(...renamed).then(() => true),
  }),
  ProjectChatShare: define(send(postV1ProjectsChatShareMutation()), shareInProject(true)),
  ProjectChatUnshare: define(send(postV1ProjectsChatUnshareMutation()), shareInProject(false)),
  ProjectChatsDelete: defineDeletion(
    (chats: { body: { chatIds: string[]; projectId: string } }, context) =>
      deleteTogether(
        chats.body.chatIds,
        () => send(postV1ProjectsDeleteChatsInBulkMutation())(chats, context),
        (chatId) =>
          deleteV1ProjectsChatChatId({
            path: { chatId },
            query: { projectId: chats.body.projectId },
            throwOnError: true,
          }),
      ),
    {
      onMutate: ({ body: { chatIds } }) => beginDeletion(chatIds),
      onError: (_error, { body: { chatIds } }) => cancelDeletion(chatIds),
      onSuccess: (_result, { body: { chatIds } }, _snapshot, { client }) =>
        chatIds.forEach((chatId) => forgetDeletedChat(client, chatId)),
      removes: ({ body: { chatIds, projectId } }) => ({ queryKey: projectKeys.chats(projectId), ids: chatIds }),
    },
  ),
  ProjectCreate: define(
    (details: ProjectDetails, { client }) =>
      makeProject(
        client,
        details,
        () => createProject(details),
        (project) => project,
      ),
    { alters: () => [projectKeys.lists()] },
  ),
  ProjectFork: define(
    (copy: { body: { newName: string; projectId: string } }, context) =>
      makeProject(
        context.client,
        { name: copy.body.newName, source: copy.body.projectId },
        () => send(postV1ProjectsForkMutation(LONG_WORK))(copy, context),
        ({ id }) => ({ newProjectId: id }),
      ),
    { alters: () => [projectKeys.lists()] },
  ),
  ProjectFromChat: define(convertChatToProject, {
    // The chat leaves every list of those outside projects.
    alters: () => [
      projectKeys.lists(),
      QOI.ChatHistory.queryKey,
      QO.PinnedChats.queryKey,
      QO.ChatFolders.queryKey,
      chatSearches(),
    ],
    find: async ({ sourceChatId }, { client }) => {
      const projects = await loadProjects(client);
      return projects.find(({ chats = [] }) => chats.some((chat) => idOf(chat) === sourceChatId));
    },
  }),
  ProjectInvitationAccept: define(send(postV1ProjectsInvitationsAcceptMutation()), {
    alters: invitationLists,
    find: async ({ body: { invitationId, projectId } }, { client }) => {
      const open = await client.query(await anew(client, QO.ProjectInvitations));
      return open.every((invitation) => invitation.invitationId !== invitationId) && (await loadProject(projectId));
    },
  }),
  ProjectInvitationDismiss: defineDeletion(send(postV1ProjectsInvitationsDismissMutation()), {
    alters: invitationLists,
  }),
  ProjectInvitationResend: define(send(postV1ProjectsInvitationsResendMutation())),
  ProjectMemberInvite: define(send(postV1ProjectsMembersInviteMutation()), {
    alters: ({ body: { projectId } }) => membersOf(projectId),
    find: async ({ body: { projectId, invitations } }, { client }) => {
      const members = await client.query(await anew(client, QO.ProjectMembers(projectId)));
      if (invitations.type === "WHOLE_TEAM") {
        const team = await client.query(await anew(client, QO.ProjectTeamMembers(projectId)));
        return team.every((person) => members.some(({ id }) => id === idOf(person)));
      }
      const invited = new Set(members.map(({ email }) => email.toLowerCase()));
      return invitations.emails.every((email) => invited.has(email.toLowerCase()));
    },
  }),
  ProjectMemberRemove: defineDeletion(send(postV1ProjectsMembersRemoveMutation()), {
    alters: ({ body: { projectId } }) => membersOf(projectId),
  }),
  ProjectMemberRole: define(send(postV1ProjectsMembersUpdateMutation()), {
    alters: ({ body: { projectId } }) => membersOf(projectId),
    find: async ({ body: { projectId, userId, role } }, { client }) => {
      const members = await client.query(await anew(client, QO.ProjectMembers(projectId)));
      return members.some((member) => member.id === userId && member.role === role);
    },
  }),
  ProjectPublish: define(send(postV1ProjectsSharingPublicMutation()), {
    alters: ({ body: { projectId } }) => sharingOf(projectId),
    find: async ({ body: { projectId } }, { client }) =>
      (await client.query(await anew(client, QO.ProjectSharing(projectId)))).isPubliclyAccessible,
  }),
  ProjectReindex: define(send(postV2ProjectsIdReindexFilesMutation()), {
    alters: ({ path: { id } }) => [recordOf(id), projectKeys.lists()],
    find: async ({ path: { id } }) => (await loadProject(id)).fileIndexStatus !== "REQUIRED" && { status: "STARTED" },
  }),
  ProjectSharingUpdate: define(send(postV1ProjectsSharingUpdateMutation()), {
    alters: ({ body: { projectId } }) => sharingOf(projectId),
    find: async ({ body: { projectId, ...wished } }, { client }) => {
      const sharing = await client.query(await anew(client, QO.ProjectSharing(projectId)));
      return (Object.keys(wished) as (keyof typeof wished)[]).every((name) => sharing[name] === wished[name]);
    },
  }),
  ProjectUpdate: define(updateProjectDetails, {
    alters: ({ id }) => [recordOf(id), projectKeys.lists()],
    find: async ({ id, ...wished }) => {
      const project = await loadProject(id);
      const isDone = (name: keyof typeof wished) => (project[name] ?? "") === (wished[name] ?? "").trim();
      return (Object.keys(wished) as (keyof typeof wished)[]).every(isDone) && project;
    },
  }),
};
