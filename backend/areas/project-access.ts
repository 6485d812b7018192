/*
 * Decides what a user may see and do in a project. A user is matched to a member by email, the
 * member gives a role, and the role gives permissions; projectFor runs these steps in order and
 * throws at the first that fails. Handlers call it before they touch a project.
 */
import type { ProjectPermission, ProjectRole } from "../../src/api/generated/types.gen.ts";
import { found, HttpError } from "../api.ts";
import type { Chat, Member, User, ProjectRecord, State } from "../state.ts";

export type Permission = keyof ProjectPermission;

/**
 * Owners and editors share this list, so a permission added here goes to both.
 */
const EDITING: readonly Permission[] = ["CREATE_CHATS", "EDIT_PROJECT", "DELETE_CHATS", "SHARE_CHAT", "ADD_KNOWLEDGE"];
const ALLOWED: Readonly<Record<ProjectRole, readonly Permission[]>> = {
  OWNER: [...EDITING, "MANAGE_MEMBERS", "PUBLISH_PROJECT", "DELETE_PROJECT"],
  EDITOR: EDITING,
  VIEWER: [],
};

/** Not allowed in an archived project, whatever the role. */
const CHANGING: readonly Permission[] = [
  "CREATE_CHATS",
  "EDIT_PROJECT",
  "DELETE_CHATS",
  "SHARE_CHAT",
  "DELETE_PROJECT",
];

export const emailOf = (state: State, { id }: User) => state.accounts.get(id)?.email ?? "";

/**
 * Members are stored by email address, not user id, and the comparison is exact.
 */
export const memberRecord = (state: State, me: User, { members }: ProjectRecord): Member | undefined =>
  members.find(({ email }) => email === emailOf(state, me));

/**
 * Somebody with an open invitation has no role yet and is treated like an outsider until it is
 * accepted.
 */
export function roleIn(state: State, me: User, project: ProjectRecord): ProjectRole | undefined {
  const member = memberRecord(state, me, project);
  return member?.invitation ? undefined : member?.role;
}

/**
 * Holds only the granted permissions, each as true. A viewer or a user without a role gets an
 * empty object, so a refused permission is absent, not false.
 */
export const permissionsOf = (role?: ProjectRole): ProjectPermission =>
  Object.fromEntries((role ? ALLOWED[role] : []).map((permission) => [permission, true]));

export function refuseArchived({ isArchived }: ProjectRecord) {
  if (isArchived) throw new HttpError(403, "PROJECT_ARCHIVED", "This project is archived.");
}

/** The project. Throws unless the user may see it and has the permission, if one is given. */
export function projectFor(state: State, me: User, projectId: string, permission?: Permission): ProjectRecord {
  const project = found(state.projects.get(projectId), "NOT_FOUND", "project");
  const role = roleIn(state, me, project);
  // Comes before the permission check, so a private project looks to outsiders as if it did not
  // exist. Visitors of a public project pass, but have no role and fail any permission asked for
  // below.
  if (!role && !project.isPublic) throw new HttpError(404, "NOT_FOUND", "This project does not exist.");
  if (permission && !permissionsOf(role)[permission]) throw new HttpError(403, "FORBIDDEN", "You may not do this.");
  // Permissions outside CHANGING, such as MANAGE_MEMBERS, still work in an archived project.
  if (permission && CHANGING.includes(permission)) refuseArchived(project);
  return project;
}

/**
 * Owners can read their chat whatever its project. For others it must be shared and in a project
 * that is public or where they hold a role.
 */
export const isReadable = (state: State, me: User, chat: Chat): boolean => {
  if (chat.ownerId === me.id) return true;
  const project = chat.projectId ? state.projects.get(chat.projectId) : undefined;
  return Boolean(project && chat.isShared && (roleIn(state, me, project) || project.isPublic));
};
