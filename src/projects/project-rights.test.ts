/*
 * Checks the rights functions by comparing what they offer with a string of names. Each table row
 * combines a project state with permissions, a chat or a role, and the constants below hold the
 * states that the rows share or extend by spreading. Permissions of undefined stand for those
 * still loading, an empty object for a user who has none.
 */
import type { ProjectPermission } from "@/api/records";

import { listedProjectRights, projectChatRights, projectRights } from "./project-rights";

const ALL: ProjectPermission = {
  CREATE_CHATS: true,
  EDIT_PROJECT: true,
  MANAGE_MEMBERS: true,
  PUBLISH_PROJECT: true,
  DELETE_PROJECT: true,
  DELETE_CHATS: true,
  SHARE_CHAT: true,
  ADD_KNOWLEDGE: true,
};
const PRIVATE = { visibilityStatus: "PRIVATE", archived: false };
const SHARED = { visibilityStatus: "SHARED", archived: false };
const CHANGED_FILES = { fileIndexStatus: "REQUIRED" };
const TWO_MEMBERS = { members: [{}, {}] };
const OWN = { type: "OWNED", isOwnedByCurrentUser: true } as const;
/**
 * The type and the ownership flag differ on purpose here: the rights to write, rename and copy
 * follow the type, the right to delete follows the flag.
 */
const OWN_SHARED = { type: "SHARED", isOwnedByCurrentUser: true } as const;
const OF_OTHERS = { type: "SHARED", isOwnedByCurrentUser: false } as const;

/**
 * Joins the names of the rights that are true, in the order in which the rights function lists its
 * properties. Reordering those properties therefore changes the strings expected below.
 */
const offered = (rights: Record<string, boolean>) =>
  Object.keys(rights)
    .filter((right) => rights[right])
    .join(" ");

// In the second row the members are seen without MANAGE_MEMBERS, because there are two of them.
// The last row has all permissions but is archived, so it loses startChats, deleteChats, edit and
// archive and keeps the rest.
test.each([
  { project: PRIVATE, permissions: undefined, rights: "" },
  { project: { ...SHARED, ...TWO_MEMBERS }, permissions: {}, rights: "seeMembers shareLink" },
  {
    project: { ...PRIVATE, ...CHANGED_FILES },
    permissions: { ADD_KNOWLEDGE: true },
    rights: "changeFiles reindexFiles",
  },
  {
    project: PRIVATE,
    permissions: ALL,
    rights: "startChats deleteChats edit archive changeFiles changeMembers seeMembers publish",
  },
  {
    project: { ...SHARED, ...CHANGED_FILES, archived: true },
    permissions: ALL,
    rights: "changeFiles reindexFiles changeMembers seeMembers publish shareLink",
  },
])("in $project with $permissions a project offers: $rights", ({ project, permissions, rights }) =>
  expect(offered(projectRights(project, permissions))).toBe(rights),
);

const ARCHIVED = { ...SHARED, archived: true };
const VIEWER = { ...ALL, CREATE_CHATS: false, DELETE_CHATS: false, SHARE_CHAT: false };

// The first row may write although no permission is known yet, whereas VIEWER, whose CREATE_CHATS
// is known to be false, may not. Archiving leaves an own chat with its link only.
test.each([
  { chat: OWN, project: SHARED, permissions: undefined, rights: "write rename shareLink" },
  { chat: OWN, project: SHARED, permissions: ALL, rights: "write rename shareInProject shareLink delete" },
  { chat: OWN, project: PRIVATE, permissions: ALL, rights: "write rename shareLink delete" },
  { chat: OWN, project: SHARED, permissions: VIEWER, rights: "rename shareLink" },
  { chat: OWN_SHARED, project: SHARED, permissions: ALL, rights: "copy delete" },
  { chat: OF_OTHERS, project: SHARED, permissions: ALL, rights: "copy" },
  { chat: OWN, project: ARCHIVED, permissions: ALL, rights: "shareLink" },
  { chat: OWN, project: ARCHIVED, permissions: undefined, rights: "shareLink" },
  { chat: OF_OTHERS, project: ARCHIVED, permissions: ALL, rights: "" },
  { chat: OF_OTHERS, project: SHARED, permissions: VIEWER, rights: "" },
])("$chat in $project with $permissions offers: $rights", ({ chat, project, permissions, rights }) =>
  expect(offered(projectChatRights(chat, project, permissions))).toBe(rights),
);

test.each([
  { project: { ...SHARED, userRole: "OWNER" as const }, rights: "shareLink archive" },
  { project: { ...PRIVATE, userRole: "OWNER" as const, archived: true }, rights: "" },
  { project: { ...SHARED, userRole: "EDITOR" as const }, rights: "shareLink" },
])("in the list, $project offers: $rights", ({ project, rights }) =>
  expect(offered(listedProjectRights(project))).toBe(rights),
);
