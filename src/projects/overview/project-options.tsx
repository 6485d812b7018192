/*
 * Puts the buttons of an open project into the navigation header and draws the menu and the two
 * confirmation dialogs that they lead to. The rights decide which rows the menu offers. A press on
 * a row navigates, calls an action at once or, for the two destructive rows, just records which
 * dialog to show. The work of those rows starts when the dialog is confirmed.
 */
import { useMutation, useQueryClient } from "@tanstack/react-query";
import { router, Stack } from "expo-router";
import { useState } from "react";
import { View } from "react-native";

import { MO } from "@/api/mutations";
import type { Project } from "@/api/records";
import { forgetChat, abortAnswer } from "@/chat/turn/open-chat";
import { ConfirmDialog } from "@/design/dialogs/confirm-dialog";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { HeaderButton } from "@/design/header/header-button";
import { ICONS } from "@/design/header/icons";
import { HoldMenu, readPress, type HoldMenuAnchor, type HoldMenuProps } from "@/design/panels/hold-menu";
import { useText } from "@/i18n";
import { randomUUID } from "@/platform/device/random-uuid";

import { projectChatAddress } from "../addresses";
import { shareProjectLink, useProjectActions } from "../project-actions";
import type { ProjectRights } from "../project-rights";
import { nameOf } from "../project-symbols";
import { loadOwnChatIds } from "./own-chats";

type ProjectOptionsProps = {
  project: Project;
  rights: ProjectRights;
  /** Whether the open tab lists any chats. */
  hasChats: boolean;
  onEdit: () => void;
};

/** The buttons in the project's header, with their menu and its dialogs. */
export function ProjectOptions({ project, rights, hasChats, onEdit }: ProjectOptionsProps) {
  const t = useText();
  const { id, name } = project;
  const [menu, setMenu] = useState<HoldMenuAnchor | null>(null);
  // One value serves both dialogs, so they can't be visible together. Null means that neither is.
  const [dialog, setDialog] = useState<"delete-all" | "archive" | null>(null);
  const closeDialog = () => setDialog(null);
  const { archive, fork } = useProjectActions();
  const deleteAll = useDeleteAllChats(id);

  // A row whose right is missing leaves a falsy entry in the array. Making a copy has no
  // condition, so a user without any of the rights still gets a menu with that one row.
  const rows: HoldMenuProps["rows"] = [
    rights.edit && { icon: "edit", label: t("project.overview.editDetails"), onPress: onEdit },
    rights.changeMembers && {
      icon: "members",
      label: t("project.overview.people"),
      onPress: () => router.navigate({ pathname: "/project/[id]/members", params: { id } }),
    },
    rights.publish && {
      icon: "link",
      label: t("project.overview.shareProject"),
      onPress: () => router.navigate({ pathname: "/project/[id]/share", params: { id } }),
    },
    rights.shareLink && {
      icon: "share",
      label: t("project.overview.shareLink"),
      onPress: () => shareProjectLink(id),
    },
    { icon: "copy", label: t("project.overview.makeCopy"), onPress: () => fork(id, name) },
    rights.deleteChats &&
      hasChats && {
        icon: "delete",
        label: t("project.overview.deleteAllChats"),
        destructive: true,
        // Nothing is deleted here: the row opens the dialog, and its `onConfirm` starts the
        // deletion.
        onPress: () => setDialog("delete-all"),
      },
    rights.archive && {
      icon: "archive",
      label: t("project.overview.archive"),
      destructive: true,
      onPress: () => setDialog("archive"),
    },
  ];

  // This is a function because the navigator calls `headerRight` to draw it. It closes over the
  // `id` and `rights` of the current render, so it has to be passed again when they change. The id
  // of a new chat is made on the press, not on render, so two presses get two different ids.
  const buttons = () => (
    <View className="flex-row items-center gap-3">
      {rights.startChats && (
        <HeaderButton
          icon={ICONS.newChat}
          label={t("project.overview.newChat")}
          onPress={() => router.navigate(projectChatAddress(id, { newChat: randomUUID() }))}
        />
      )}
      <HeaderButton
        icon={ICONS.menu}
        label={t("project.overview.options")}
        onPress={(event) => setMenu(readPress(event))}
      />
    </View>
  );

  // `title` still gives the navigator the project's name, while `headerTitle` draws nothing in its
  // place in the bar.
  return (
    <>
      <Stack.Screen options={{ title: nameOf(project, t), headerTitle: () => null, headerRight: buttons }} />
      <HoldMenu anchor={menu} rows={rows} onClose={() => setMenu(null)} />
      <ConfirmDialog
        visible={dialog === "delete-all"}
        destructive
        title={t("project.overview.deleteAllChatsTitle")}
        message={t("project.overview.deleteAllChatsMessage")}
        confirmLabel={t("common.delete")}
        onConfirm={() => {
          // The dialog closes before the work starts, so it doesn't stay open during the requests.
          // A failure shows up later as an alert.
          closeDialog();
          deleteAll();
        }}
        onCancel={closeDialog}
      />
      <ConfirmDialog
        visible={dialog === "archive"}
        destructive
        title={t("project.overview.archiveTitle")}
        message={t("project.overview.archiveMessage")}
        confirmLabel={t("project.overview.archive")}
        onConfirm={() => {
          closeDialog();
          archive(id);
        }}
        onCancel={closeDialog}
      />
    </>
  );
}

/** Deletes all chats that the user owns in a project, not only those on screen. */
function useDeleteAllChats(projectId: string): () => void {
  const client = useQueryClient();
  const { mutateAsync: deleteChats } = useMutation(MO.ProjectChatsDelete);
  // The network mode makes this outer mutation start even when the library takes the device to be
  // offline. The default mode would pause it without a result.
  const { mutate } = useMutationWithAlert(
    {
      networkMode: "always",
      mutationFn: async () => {
        // The ids are loaded at the time of deletion, not taken from the list on screen. If
        // loading fails, the steps below don't run and no answer is aborted.
        const chatIds = await loadOwnChatIds(client, projectId);
        // An early return counts as success, so the user sees no alert and no request is sent.
        if (chatIds.length === 0) return;
        // Runs before the request, so the answers stay aborted even if the deletion then fails.
        chatIds.forEach(abortAnswer);
        // `mutateAsync` rejects on failure. That skips the next step, so the chats aren't
        // forgotten while they may still exist, and it makes the outer mutation show its alert.
        await deleteChats({ body: { chatIds, projectId } });
        chatIds.forEach(forgetChat);
      },
    },
    "project.overview.deleteChatsFailed",
  );
  return () => mutate(undefined);
}
