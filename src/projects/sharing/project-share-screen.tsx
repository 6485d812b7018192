/*
 * Loads a project's sharing status and shows it as switches, with rows to copy or share the link
 * once the project is public. The outer component owns loading, refetching and the placeholder,
 * and the inner one is mounted only when a status is there to show. A switch never changes state
 * itself: it starts a mutation, and its new position arrives with new sharing data. Switching the
 * project public may first ask what happens to its chats.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import Copy from "lucide-react-native/icons/copy";
import Share from "lucide-react-native/icons/share-2";
import { ScrollView, View } from "react-native";

import { MO } from "@/api/mutations";
import { QO } from "@/api/queries";
import type { ProjectSharingStatus } from "@/api/records";
import { projectShareUrl } from "@/api/sharing";
import { showAlert } from "@/design/dialogs/show-alert";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { Placeholder } from "@/design/lists/paged-list";
import { Row } from "@/design/lists/row";
import { Section } from "@/design/lists/section";
import { SwitchRow } from "@/design/lists/switch-row";
import { Icon } from "@/design/text/icon";
import { useText } from "@/i18n";

import { copyProjectLink, shareProjectLink } from "../project-actions";
import { visibleData } from "../use-project";
import { useRefetchOnFocus } from "../use-refetch-on-focus";

/** Puts a project on the web for everybody with the link, and takes it off again. */
export function ProjectShareScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const query = useQuery(QO.ProjectSharing(id));
  // After a 403 or 404 this is undefined even if an older status is cached, so the switches give
  // way to the placeholder.
  const sharing = visibleData(query);
  // The project is refetched along with the sharing status because its chats decide whether
  // publishing asks a question.
  useRefetchOnFocus(QO.ProjectSharing(id).queryKey, QO.ProjectById(id).queryKey);
  return (
    <View className="flex-1 bg-background">
      {sharing ? (
        <ScrollView contentContainerClassName="pt-2 pb-safe-offset-4">
          <Sharing projectId={id} sharing={sharing} />
        </ScrollView>
      ) : (
        <Placeholder query={query} />
      )}
    </View>
  );
}

type SharingProps = { projectId: string; sharing: ProjectSharingStatus };

/** The switches show what is stored, so a change that fails or is cancelled moves none of them. */
function Sharing({ projectId, sharing }: SharingProps) {
  const t = useText();
  const { data: project } = useQuery(QO.ProjectById(projectId));
  // The link is copied before the alert appears, since the alert's message tells the user that it
  // has been copied.
  const publish = useMutationWithAlert(MO.ProjectPublish, "project.share.publishFailed", () => {
    copyProjectLink(projectId);
    const url = projectShareUrl(projectId);
    showAlert({ title: t("project.share.published"), message: t("project.share.linkCopied", { url }) });
  });
  const update = useMutationWithAlert(MO.ProjectSharingUpdate, "project.share.updateFailed");
  // A flag that the status leaves out counts as off.
  const { isPubliclyAccessible = false, allowForking = false, allowSearchIndexing = false } = sharing;
  // Either request disables all the switches, so a second change can't start while the first is on
  // its way.
  const isBusy = publish.isPending || update.isPending;
  const publishWith = (includeChats: boolean) => publish.mutate({ body: { includeChats, projectId } });

  function switchPublic(isPublic: boolean) {
    // Taking the project off the web needs no question. The body names only the flag that changes.
    if (!isPublic) {
      update.mutate({ body: { isPubliclyAccessible: false, projectId } });
      return;
    }
    const hasChats = (project?.chats ?? []).length > 0;
    // The question is asked only for a private project with chats. One with no chats, or one whose
    // status is already something other than PRIVATE, is published at once with includeChats
    // false.
    if (!hasChats || sharing.visibilityStatus !== "PRIVATE") {
      publishWith(false);
      return;
    }
    // Cancel has no handler, so nothing is sent and the switch stays off. The other two buttons
    // both publish and differ only in includeChats.
    showAlert({
      title: t("project.share.shareChatsTitle"),
      message: t("project.share.shareChatsMessage"),
      buttons: [
        { label: t("common.cancel"), style: "cancel" },
        { label: t("project.share.keepPrivate"), onPress: () => publishWith(false) },
        { label: t("project.share.shareThem"), onPress: () => publishWith(true) },
      ],
    });
  }

  return (
    <>
      <Section title={t("project.share.publicLink")}>
        <SwitchRow
          label={t("project.share.publish")}
          description={t("project.share.publishDescription")}
          value={isPubliclyAccessible}
          disabled={isBusy}
          onValueChange={switchPublic}
        />
        {isPubliclyAccessible && (
          <SwitchRow
            label={t("project.share.allowCopies")}
            description={t("project.share.allowCopiesDescription")}
            value={allowForking}
            disabled={isBusy}
            onValueChange={(isOn) => update.mutate({ body: { allowForking: isOn, projectId } })}
          />
        )}
        {isPubliclyAccessible && (
          <SwitchRow
            label={t("project.share.allowSearch")}
            description={t("project.share.allowSearchDescription")}
            value={allowSearchIndexing}
            disabled={isBusy}
            onValueChange={(isOn) => update.mutate({ body: { allowSearchIndexing: isOn, projectId } })}
          />
        )}
      </Section>
      {isPubliclyAccessible && (
        <Section>
          <Row
            label={t("project.share.copyLink")}
            trailing={<Icon icon={Copy} className="size-4.5 text-muted-foreground" />}
            onPress={() => copyProjectLink(projectId)}
          />
          <Row
            label={t("project.share.shareLink")}
            trailing={<Icon icon={Share} className="size-4.5 text-muted-foreground" />}
            onPress={() => shareProjectLink(projectId)}
          />
        </Section>
      )}
    </>
  );
}
