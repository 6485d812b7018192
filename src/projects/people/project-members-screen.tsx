/*
 * Lists the members of a project and, for those who may manage them, adds the invitation controls
 * and a menu on each row but the owner's. A press stores the member together with the place of the
 * press, and the menu builds its rows from that member. Changing a role and resending an
 * invitation start at once, while removal passes through a second state that opens a confirmation
 * dialog. The list and the permissions are both refetched on focus, so the controls follow the
 * user's current rights.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { View, type GestureResponderEvent } from "react-native";

import { MO } from "@/api/mutations";
import { QO } from "@/api/queries";
import type { ProjectMember } from "@/api/records";
import { Button } from "@/design/controls/button";
import { ConfirmDialog } from "@/design/dialogs/confirm-dialog";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { ListEmpty } from "@/design/lists/list-states";
import { PagedList } from "@/design/lists/paged-list";
import { HoldMenu, readPress, type HoldMenuAnchor, type HoldMenuProps } from "@/design/panels/hold-menu";
import { useText } from "@/i18n";
import { CLOSE_KEYBOARD_ON_DRAG } from "@/platform/interaction/drag-keyboard";
import { hapticTap } from "@/utils/haptics";

import { visibleData } from "../use-project";
import { useRefetchOnFocus } from "../use-refetch-on-focus";
import { InviteField } from "./invite-field";
import { displayName, isInvited, MemberRow } from "./member-row";

/** The members of a project. Users who manage it can invite others here, change roles and remove members. */
export function ProjectMembersScreen() {
  const t = useText();
  const { id: projectId } = useLocalSearchParams<{ id: string }>();
  const { data: rights } = useQuery(QO.ProjectPermissions(projectId));
  const query = useQuery(QO.ProjectMembers(projectId));
  // Undefined when there is nothing to show. The invitation controls wait for it, while the list
  // gets an empty array instead.
  const members = visibleData(query);
  useRefetchOnFocus(QO.ProjectMembers(projectId).queryKey, QO.ProjectPermissions(projectId).queryKey);
  // Place and member are one value, so the menu can't open at one row with the actions of another.
  const [menu, setMenu] = useState<(HoldMenuAnchor & { member: ProjectMember }) | null>(null);
  // Separate from `menu`, because the dialog has to outlive the menu that opened it.
  const [toRemove, setToRemove] = useState<ProjectMember>();

  const changeRole = useMutationWithAlert(MO.ProjectMemberRole, "project.members.changeRoleFailed");
  const remove = useMutationWithAlert(MO.ProjectMemberRemove, "project.members.removeFailed");
  const resend = useMutationWithAlert(MO.ProjectInvitationResend, "project.members.resendFailed");
  // False while the permissions are loading, so the controls appear once the right is confirmed
  // and don't flash up for other users.
  const isManager = rights?.permissions.MANAGE_MEMBERS === true;

  function openMenu(member: ProjectMember, event: GestureResponderEvent) {
    hapticTap();
    setMenu({ member, ...readPress(event) });
  }

  // The first row offers the opposite role: a "VIEWER" can be made "EDITOR", and anyone else is
  // set to "VIEWER". An "OWNER" would fall into the second case too, which is why the list below
  // gives the owner's row no `onPress`.
  function menuRows(member: ProjectMember): HoldMenuProps["rows"] {
    const { id: userId, email, role } = member;
    return [
      role === "VIEWER"
        ? {
            key: "role",
            icon: "edit",
            label: t("project.members.letThemEdit"),
            // `email` goes beside the body, as a variable for the mutation, while the body names
            // the member by `userId`.
            onPress: () => changeRole.mutate({ body: { projectId, userId, role: "EDITOR" }, email }),
          }
        : {
            key: "role",
            icon: "view",
            label: t("project.members.viewOnly"),
            onPress: () => changeRole.mutate({ body: { projectId, userId, role: "VIEWER" }, email }),
          },
      isInvited(member) && {
        icon: "email",
        label: t("project.members.resendInvitation"),
        // Unlike the other actions, this one names the person by email and not by user id.
        onPress: () => resend.mutate({ body: { email, projectId } }),
      },
      {
        icon: "remove-member",
        label: t("common.remove"),
        destructive: true,
        onPress: () => setToRemove(member),
      },
    ];
  }

  // The menu checks `isManager` again on each render, so if a refetch takes the right away while
  // it is open, its rows disappear.
  return (
    <View className="flex-1 bg-background">
      <PagedList
        query={query}
        items={members ?? []}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <MemberRow
            member={item}
            onPress={isManager && item.role !== "OWNER" ? (event) => openMenu(item, event) : undefined}
          />
        )}
        ListHeaderComponent={isManager && members ? <Invitations projectId={projectId} /> : null}
        empty={<ListEmpty description={t("project.members.onlyYou")} />}
        contentContainerClassName="pb-safe-offset-4"
        {...CLOSE_KEYBOARD_ON_DRAG}
      />
      <HoldMenu anchor={menu} rows={menu && isManager ? menuRows(menu.member) : []} onClose={() => setMenu(null)} />
      <ConfirmDialog
        visible={toRemove !== undefined}
        destructive
        title={t("project.members.removeTitle")}
        message={toRemove && t("project.members.removeMessage", { name: displayName(toRemove) })}
        confirmLabel={t("common.remove")}
        onConfirm={() => {
          // Clearing the state doesn't change the `toRemove` of this render, so the next line
          // still has the member. The check there satisfies the type, since the dialog isn't
          // visible without a member.
          setToRemove(undefined);
          if (toRemove) remove.mutate({ body: { projectId, userId: toRemove.id }, email: toRemove.email });
        }}
        onCancel={() => setToRemove(undefined)}
      />
    </View>
  );
}

/**
 * Mounted just for managers, and after the members have loaded, so this screen doesn't request the
 * team for other users.
 */
function Invitations({ projectId }: { projectId: string }) {
  const t = useText();
  // Empty while loading or after a failure, which hides the team button. A team of one hides it as
  // well, and from two on it shows.
  const { data: team = [] } = useQuery(QO.ProjectTeamMembers(projectId));
  // Uses the same request as the email field but has its own pending state, so one doesn't show
  // the other as loading. The whole team is invited as "VIEWER", whichever role is selected in the
  // field above.
  const inviteTeam = useMutationWithAlert(MO.ProjectMemberInvite, "project.members.inviteTeamFailed");
  return (
    <View className="gap-3 px-5 pt-2 pb-4">
      <InviteField projectId={projectId} />
      {team.length > 1 && (
        <Button
          className="max-w-full self-start"
          variant="secondary"
          size="sm"
          label={t("project.members.inviteTeam")}
          isLoading={inviteTeam.isPending}
          onPress={() =>
            inviteTeam.mutate({ body: { projectId, invitations: { type: "WHOLE_TEAM", role: "VIEWER" } } })
          }
        />
      )}
    </View>
  );
}
