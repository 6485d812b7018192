/*
 * Runs the things a user can do with a project from several screens: archive it, copy it, and hand
 * out its link. The hook's two mutations report a failure in an alert, while the link functions
 * are plain ones that any event handler can call.
 */
import { router } from "expo-router";

import { MO } from "@/api/mutations";
import { projectShareUrl } from "@/api/sharing";
import { shareLink } from "@/design/dialogs/share-link";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { t } from "@/i18n";
import { copyText } from "@/platform/links/clipboard";
import { hapticTap } from "@/utils/haptics";

import { projectAddress } from "./addresses";

/** The caller checks that the user may do these. */
export function useProjectActions() {
  const archive = useMutationWithAlert(MO.ProjectArchive, "projects.actions.archiveFailed");
  // The copy has an id of its own, which is known only from the response, so the move to its
  // screen waits for success.
  const fork = useMutationWithAlert(MO.ProjectFork, "projects.actions.copyFailed", ({ newProjectId }) =>
    router.push(projectAddress(newProjectId)),
  );
  return {
    archive: (id: string) => archive.mutate({ path: { id } }),
    fork: (id: string, name = "") =>
      fork.mutate({ body: { newName: t("projects.actions.copyOf", { name }), projectId: id } }),
  };
}

export function copyProjectLink(id: string): void {
  copyText(projectShareUrl(id));
  hapticTap();
}

export function shareProjectLink(id: string): void {
  shareLink(projectShareUrl(id));
}
