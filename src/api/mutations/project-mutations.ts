import { deleteProjectAttachment } from "../attachments";
import {
  deleteV1ProjectsChatChatIdMutation,
  deleteV1ProjectsIdMutation,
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
import { convertChatToProject, createProject, updateProjectDetails } from "../project-details";
import { chatSearches, projectKeys, QO } from "../queries";
import { LONG_WORK } from "../send-as-user";
import { forgetMessages } from "./cached-chats";
import { define, refreshOnSuccess, refreshWhenSettled, removeWhenSettled, send, sendDeletion } from "./definition";

const recordOf = (projectId: string) => QO.ProjectById(projectId).queryKey;
const membersOf = (projectId: string) => [QO.ProjectMembers(projectId).queryKey, recordOf(projectId)];
const sharingOf = (projectId: string) => [QO.ProjectSharing(projectId).queryKey, recordOf(projectId)];
const invitationLists = () => [QO.ProjectInvitations.queryKey, projectKeys.lists()];

export const projectMutations = {
  ProjectArchive: define(send(deleteV1ProjectsIdMutation()), {
    onSuccess: refreshOnSuccess(({ path: { id } }) => [recordOf(id), QO.ProjectPermissions(id).queryKey]),
    onSettled: removeWhenSettled(({ path: { id } }) => ({ queryKey: projectKeys.lists(), ids: [id] })),
  }),
  ProjectAttachmentsDelete: define(
    async ({ ids, projectId }: { ids: readonly string[]; projectId: string }) => {
      // One that fails takes none of the others along.
      const ends = await Promise.allSettled(ids.map((id) => deleteProjectAttachment(id, projectId)));
      for (const end of ends) if (end.status === "rejected") throw end.reason;
    },
    {
      onSettled: refreshWhenSettled(({ projectId }) => [recordOf(projectId), projectKeys.lists()]),
    },
  ),
  ProjectChatDelete: define(sendDeletion(deleteV1ProjectsChatChatIdMutation()), {
    onSuccess: (_result, { path: { chatId } }, _snapshot, { client }) => forgetMessages(client, chatId),
    onSettled: removeWhenSettled(({ path: { chatId }, query: { projectId } }) => ({
      queryKey: projectKeys.chats(projectId),
      ids: [chatId],
    })),
  }),
  ProjectChatFork: define(send(postV1ProjectsChatForkMutation()), {
    onSuccess: refreshOnSuccess(() => [projectKeys.chats()]),
  }),
  ProjectChatRename: define(send(postV1ProjectsChatRenameMutation()), {
    onSettled: refreshWhenSettled(() => [projectKeys.chats()]),
  }),
  ProjectChatShare: define(send(postV1ProjectsChatShareMutation()), {
    onSettled: refreshWhenSettled(({ body: { projectId } }) => [projectKeys.chats(projectId)]),
  }),
  ProjectChatUnshare: define(send(postV1ProjectsChatUnshareMutation()), {
    onSettled: refreshWhenSettled(({ body: { projectId } }) => [projectKeys.chats(projectId)]),
  }),
  ProjectChatsDelete: define(send(postV1ProjectsDeleteChatsInBulkMutation()), {
    onSuccess: (_result, { body: { chatIds } }, _snapshot, { client }) =>
      chatIds.forEach((chatId) => forgetMessages(client, chatId)),
    onSettled: removeWhenSettled(({ body: { chatIds, projectId } }) => ({
      queryKey: projectKeys.chats(projectId),
      ids: chatIds,
    })),
  }),
  ProjectCreate: define(createProject, {
    onSuccess: refreshOnSuccess(() => [projectKeys.lists()]),
  }),
  ProjectFork: define(send(postV1ProjectsForkMutation(LONG_WORK)), {
    onSuccess: refreshOnSuccess(() => [projectKeys.lists()]),
  }),
  ProjectFromChat: define(convertChatToProject, {
    // The chat leaves every list of those outside projects.
    onSuccess: refreshOnSuccess(() => [
      projectKeys.lists(),
      QOI.ChatHistory.queryKey,
      QO.PinnedChats.queryKey,
      QO.ChatFolders.queryKey,
      chatSearches(),
    ]),
  }),
  ProjectInvitationAccept: define(send(postV1ProjectsInvitationsAcceptMutation()), {
    onSuccess: refreshOnSuccess(invitationLists),
  }),
  ProjectInvitationDismiss: define(send(postV1ProjectsInvitationsDismissMutation()), {
    onSuccess: refreshOnSuccess(invitationLists),
  }),
  ProjectInvitationResend: define(send(postV1ProjectsInvitationsResendMutation())),
  ProjectMemberInvite: define(send(postV1ProjectsMembersInviteMutation()), {
    onSuccess: refreshOnSuccess(({ body: { projectId } }) => membersOf(projectId)),
  }),
  ProjectMemberRemove: define(send(postV1ProjectsMembersRemoveMutation()), {
    onSuccess: refreshOnSuccess(({ body: { projectId } }) => membersOf(projectId)),
  }),
  ProjectMemberRole: define(send(postV1ProjectsMembersUpdateMutation()), {
    onSuccess: refreshOnSuccess(({ body: { projectId } }) => membersOf(projectId)),
  }),
  ProjectPublish: define(send(postV1ProjectsSharingPublicMutation()), {
    onSuccess: refreshOnSuccess(({ body: { projectId } }) => sharingOf(projectId)),
  }),
  ProjectReindex: define(send(postV2ProjectsIdReindexFilesMutation()), {
    onSuccess: refreshOnSuccess(({ path: { id } }) => [recordOf(id), projectKeys.lists()]),
  }),
  ProjectSharingUpdate: define(send(postV1ProjectsSharingUpdateMutation()), {
    onSuccess: refreshOnSuccess(({ body: { projectId } }) => sharingOf(projectId)),
  }),
  ProjectUpdate: define(updateProjectDetails, {
    onSuccess: refreshOnSuccess(({ id }) => [recordOf(id), projectKeys.lists()]),
  }),
};
