/*
 * Lists the user's open project invitations, each with buttons to dismiss it or to join the
 * project. The screen loads and filters the invitations, and refetches them on focus. Each row
 * runs its own two mutations, and joining leads on to the project.
 */
import { useQuery } from "@tanstack/react-query";
import { View } from "react-native";

import { MO } from "@/api/mutations";
import { QO } from "@/api/queries";
import type { ProjectInvitation } from "@/api/records";
import { Button } from "@/design/controls/button";
import { ButtonRow } from "@/design/controls/button-row";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { ListEmpty } from "@/design/lists/list-states";
import { ListRow } from "@/design/lists/list-row";
import { PagedList } from "@/design/lists/paged-list";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { useNow } from "@/utils/clock";

import { projectAddress, useReplaceScreen } from "../addresses";
import { formatListTimestamp } from "../list-texts";
import { isOpenInvitation } from "../project-rights";
import { symbolOf } from "../project-symbols";
import { useRefetchOnFocus } from "../use-refetch-on-focus";

export function ProjectInvitationsScreen() {
  const t = useText();
  // The filter below runs after loading, so a response that holds nothing but closed invitations
  // shows the empty text, just like an empty response.
  const query = useQuery(QO.ProjectInvitations);
  useRefetchOnFocus(QO.ProjectInvitations.queryKey);
  // Taken once for the screen and handed down, so all rows measure their age from the same moment.
  const now = useNow();
  return (
    <View className="flex-1 bg-background">
      <PagedList
        query={query}
        items={(query.data ?? []).filter(isOpenInvitation)}
        keyExtractor={({ invitationId }) => invitationId}
        renderItem={({ item }) => <InvitationRow invitation={item} now={now} />}
        empty={<ListEmpty description={t("project.invitations.empty")} />}
        contentContainerClassName="pt-1 pb-safe-offset-4"
      />
    </View>
  );
}

/**
 * The mutations live in the row and not in the screen, so a request for one invitation disables
 * the buttons of that row alone.
 */
function InvitationRow({ invitation, now }: { invitation: ProjectInvitation; now: number }) {
  const t = useText();
  const { invitationId, projectId, inviterInfo, roleOffered, invitedAt } = invitation;
  const replaceScreen = useReplaceScreen();
  const dismiss = useMutationWithAlert(MO.ProjectInvitationDismiss, "project.invitations.dismissFailed");
  // The project opens once the server has accepted, because before that the user isn't a member
  // yet. If joining fails, the user stays on this list and gets an alert.
  const join = useMutationWithAlert(MO.ProjectInvitationAccept, "project.invitations.joinFailed", () =>
    replaceScreen(projectAddress(projectId)),
  );
  // Either request blocks both buttons, so an invitation can't be dismissed while it is being
  // accepted, or the other way round.
  const isBusy = dismiss.isPending || join.isPending;
  // Both mutations take the same variables: the invitation and its project.
  const variables = { body: { invitationId, projectId } };
  return (
    <View className="pb-3">
      <ListRow
        isWrapping
        className="min-h-14"
        icon={
          <Text variant="title-3" tone="default" className="w-7 text-center" allowFontScaling={false}>
            {symbolOf(invitation.projectSymbol)}
          </Text>
        }
        title={invitation.projectName}
        detail={t("project.invitations.details", {
          inviter: inviterInfo.name,
          role: t(`project.roles.${roleOffered}`),
          // No line ends between the number and its unit.
          time: formatListTimestamp(invitedAt, t, now).replaceAll(" ", "\u00a0"),
        })}
      />
      <ButtonRow className="px-5 pt-1">
        <Button
          size="sm"
          variant="secondary"
          label={t("common.dismiss")}
          disabled={isBusy}
          onPress={() => dismiss.mutate(variables)}
        />
        <Button
          size="sm"
          label={t("project.invitations.join")}
          disabled={isBusy}
          onPress={() => join.mutate(variables)}
        />
      </ButtonRow>
    </View>
  );
}
