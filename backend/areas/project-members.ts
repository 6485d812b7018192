/*
 * Manages who belongs to a project and the invitations that lead there. An invitation is part of
 * the member record: invite adds a member with one, and accepting deletes it, which makes the role
 * count. Calls that manage members pass projectFor with MANAGE_MEMBERS first, while invited users
 * reach their own record through ownInvitation.
 */
import { randomUUID } from "node:crypto";

import type * as api from "../../src/api/generated/types.gen.ts";
import { type AddOperation, found, HttpError } from "../api.ts";
import { accountByEmail } from "../sign-in/accounts.ts";
import type { Member, User, ProjectRecord, State } from "../state.ts";
import { emailOf, memberRecord, projectFor } from "./project-access.ts";

/** Until somebody invited has an account, the email address serves as the id. */
const memberId = (state: State, { email }: Member) => accountByEmail(state, email)?.localId ?? email;

/**
 * The ids given here are the ones the update and remove calls expect back as userId. A pending
 * member's id changes from the email address to the account id once that account exists.
 */
export const memberList = (state: State, { members }: ProjectRecord): api.ProjectMember[] =>
  members.map((member) => ({
    id: memberId(state, member),
    name: accountByEmail(state, member.email)?.displayName,
    email: member.email,
    role: member.role,
    status: member.invitation ? "PENDING" : "ACTIVE",
  }));

/** All accounts with the same email domain. */
function teamOf(state: State, me: User) {
  const domain = emailOf(state, me).split("@")[1];
  return [...state.accounts.values()].filter(({ email }) => email.endsWith(`@${domain}`));
}

function invite(project: ProjectRecord, inviter: User, email: string, role: api.ProjectRole) {
  const address = email.trim().toLowerCase();
  // Anybody already listed is skipped without an error, whether active or pending. Inviting a
  // whole team therefore passes over the inviter and leaves existing roles as they are.
  if (project.members.some((member) => member.email === address)) return;
  const invitation = { id: randomUUID(), inviterId: inviter.id, at: Date.now(), isDismissed: false };
  project.members.push({ email: address, role, invitation });
}

/**
 * Compares ids by the same rule as memberList. Since both updating and removing come through here,
 * the owner's record can be neither changed nor dropped by them.
 */
const memberOf = (state: State, project: ProjectRecord, userId: string): Member => {
  const member = found(
    project.members.find((each) => memberId(state, each) === userId),
    "NOT_FOUND",
    "member",
  );
  if (member.role === "OWNER") throw new HttpError(403, "FORBIDDEN", "The owner stays.");
  return member;
};

function ownInvitation(
  state: State,
  me: User,
  { invitationId, projectId }: { invitationId: string; projectId: string },
) {
  // Reads the project directly, since projectFor would answer 404: an invited user has no role in
  // a private project yet.
  const project = found(state.projects.get(projectId), "NOT_FOUND", "project");
  const member = memberRecord(state, me, project);
  // The id must be that of the user's own invitation in this project. Another member's invitation
  // is reported as not found.
  return found(member?.invitation?.id === invitationId ? member : undefined, "NOT_FOUND", "invitation");
}

export function projectMembersArea(on: AddOperation) {
  on<api.GetV1ProjectsMembersListData, api.GetV1ProjectsMembersListResponses>(
    "GET",
    "/v1/projects/members/list",
    ({ state, me, query }) => ({ members: memberList(state, projectFor(state, me, query.projectId)) }),
  );

  on<api.GetV1ProjectsMembersListTeamMembersData, api.GetV1ProjectsMembersListTeamMembersResponses>(
    "GET",
    "/v1/projects/members/list-team-members",
    ({ state, me }) => ({ members: teamOf(state, me).map(({ localId }) => ({ id: localId })) }),
  );

  on<api.PostV1ProjectsMembersInviteData, api.PostV1ProjectsMembersInviteResponses>(
    "POST",
    "/v1/projects/members/invite",
    ({ state, me, body: { projectId, invitations } }) => {
      const project = projectFor(state, me, projectId, "MANAGE_MEMBERS");
      // Any type other than EMAILS invites the accounts of the user's email domain.
      const emails = invitations.type === "EMAILS" ? invitations.emails : teamOf(state, me).map(({ email }) => email);
      for (const email of emails) invite(project, me, email, invitations.role);
    },
  );

  on<api.PostV1ProjectsMembersUpdateData, api.PostV1ProjectsMembersUpdateResponses>(
    "POST",
    "/v1/projects/members/update",
    ({ state, me, body }) => {
      // Changes only the role. A pending member stays pending and will join with the new one.
      memberOf(state, projectFor(state, me, body.projectId, "MANAGE_MEMBERS"), body.userId).role = body.role;
    },
  );

  on<api.PostV1ProjectsMembersRemoveData, api.PostV1ProjectsMembersRemoveResponses>(
    "POST",
    "/v1/projects/members/remove",
    ({ state, me, body }) => {
      const project = projectFor(state, me, body.projectId, "MANAGE_MEMBERS");
      const member = memberOf(state, project, body.userId);
      // Compares by reference, so exactly the record found above is dropped. For a pending member
      // this also withdraws the invitation.
      project.members = project.members.filter((each) => each !== member);
    },
  );

  on<api.GetV1ProjectsInvitationsListData, api.GetV1ProjectsInvitationsListResponses>(
    "GET",
    "/v1/projects/invitations/list",
    ({ state, me }) => ({
      invitations: [...state.projects.values()].flatMap((project) => {
        const member = memberRecord(state, me, project);
        // The empty array makes flatMap leave out projects where the user is no member or has
        // already accepted. Dismissed invitations stay in the list and carry their flag.
        if (!member?.invitation) return [];
        const { id, inviterId, at, isDismissed } = member.invitation;
        return {
          invitationId: id,
          projectId: project.id,
          projectName: project.name,
          projectSymbol: project.symbol,
          inviterInfo: { name: state.accounts.get(inviterId)?.displayName ?? "" },
          roleOffered: member.role,
          invitedAt: at,
          isDismissedByInvitee: isDismissed,
        };
      }),
    }),
  );

  on<api.PostV1ProjectsInvitationsAcceptData, api.PostV1ProjectsInvitationsAcceptResponses>(
    "POST",
    "/v1/projects/invitations/accept",
    ({ state, me, body }) => {
      // Deleting the invitation is the whole acceptance: roleIn now returns the role stored at the
      // time of inviting, and memberList reports the member as ACTIVE.
      delete ownInvitation(state, me, body).invitation;
    },
  );

  on<api.PostV1ProjectsInvitationsDismissData, api.PostV1ProjectsInvitationsDismissResponses>(
    "POST",
    "/v1/projects/invitations/dismiss",
    ({ state, me, body }) => {
      const { invitation } = ownInvitation(state, me, body);
      // Only marks the invitation. The member record stays, so the same invitation can still be
      // accepted later.
      if (invitation) invitation.isDismissed = true;
    },
  );

  on<api.PostV1ProjectsInvitationsResendData, api.PostV1ProjectsInvitationsResendResponses>(
    "POST",
    "/v1/projects/invitations/resend",
    ({ state, me, body }) => {
      const { members } = projectFor(state, me, body.projectId, "MANAGE_MEMBERS");
      // invite stores addresses in lower case, so the one given must be lowered to match.
      const invitation = members.find(({ email }) => email === body.email.toLowerCase())?.invitation;
      // Renews the existing invitation in place. Its id and inviter stay the same, and one that
      // was dismissed shows as open again.
      Object.assign(found(invitation, "NOT_FOUND", "invitation"), { at: Date.now(), isDismissed: false });
    },
  );
}
