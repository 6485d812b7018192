import type { Project, ProjectChat, ProjectInvitation, ProjectPermission } from "@/api/records";

type ProjectState = Pick<Project, "archived" | "visibilityStatus" | "members" | "fileIndexStatus" | "userRole">;

const isActive = ({ archived }: ProjectState) => archived !== true;
const isPrivate = ({ visibilityStatus }: ProjectState) => visibilityStatus === "PRIVATE";

/** What the signed-in user is offered in a project. While the permissions load, only what needs none. */
export function projectRights(project: ProjectState, permissions: ProjectPermission = {}) {
  const may = (permission: keyof ProjectPermission) => permissions[permission] === true;
  const mayNow = (permission: keyof ProjectPermission) => may(permission) && isActive(project);
  return {
    startChats: mayNow("CREATE_CHATS"),
    deleteChats: mayNow("DELETE_CHATS"),
    edit: mayNow("EDIT_PROJECT"),
    archive: mayNow("DELETE_PROJECT"),
    // These hold for an archived project too.
    changeFiles: may("ADD_KNOWLEDGE"),
    reindexFiles: may("ADD_KNOWLEDGE") && project.fileIndexStatus === "REQUIRED",
    changeMembers: may("MANAGE_MEMBERS"),
    seeMembers: may("MANAGE_MEMBERS") || (project.members ?? []).length > 1,
    publish: may("PUBLISH_PROJECT"),
    shareLink: !isPrivate(project),
  };
}

export type ProjectRights = ReturnType<typeof projectRights>;

/** The same for a row in the list of projects, where the permissions are not known. */
export const listedProjectRights = (project: ProjectState) => ({
  shareLink: !isPrivate(project),
  archive: project.userRole === "OWNER" && isActive(project),
});

type ChatState = Pick<ProjectChat, "type" | "isOwnedByCurrentUser">;

/** What a chat of a project offers, in the list as on screen. */
export function projectChatRights(chat: ChatState, project: ProjectState, permissions?: ProjectPermission) {
  const isOwn = chat.type === "OWNED";
  const { startChats, deleteChats } = projectRights(project, permissions);
  return {
    // While the permissions load, the composer must not disappear from a chat that the user may go on with.
    write: isOwn && (startChats || (isActive(project) && permissions === undefined)),
    rename: isOwn && isActive(project),
    shareInProject: isOwn && isActive(project) && !isPrivate(project) && permissions?.SHARE_CHAT === true,
    shareLink: isOwn,
    // A copy is a new chat, so the user must be allowed to start one.
    copy: chat.type === "SHARED" && startChats,
    delete: chat.isOwnedByCurrentUser === true && deleteChats,
  };
}

/** A dismissed invitation stays in the server's list. */
export const isOpenInvitation = ({ isDismissedByInvitee }: ProjectInvitation) => isDismissedByInvitee !== true;
