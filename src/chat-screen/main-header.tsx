import { useMutation, useQueryClient } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";

import { describeError } from "@/api/errors";
import { MO, withCallbacks } from "@/api/mutations";
import { QOI } from "@/api/paged-queries";
import { useCountNewChatForMagic } from "@/chat/count-new-chat";
import { useCurrentChat } from "@/chat/store/current-chat";
import { shareLink } from "@/design/dialogs/share-link";
import { useDrawer } from "@/design/panels/drawer-state";
import { stopAnswering } from "@/chat/turn/open-chat";
import { ConfirmDialog } from "@/design/dialogs/confirm-dialog";
import { PromptDialog } from "@/design/dialogs/prompt-dialog";
import { useChatActions } from "@/drawer/chat-actions";
import { useText } from "@/i18n";
import { randomUUID } from "@/platform/random-uuid";
import { showAlert } from "@/platform/alert";
import { projectChatAddress } from "@/projects/addresses";
import { ConvertChatSheet } from "@/projects/details/convert-chat-sheet";
import { analytics } from "@/utils/analytics";
import { logger } from "@/utils/logger";

import { useChatTitle } from "./chat-title";
import { MainHeaderToolbars } from "./main-header-toolbars";
import { useIsStored } from "./use-is-stored";

type MainHeaderProps = {
  /** The stored chat of the route. A new chat has none until its first prompt is sent. */
  chatId?: string;
  projectId?: string;
  /** What the chat offers this user. */
  rights?: typeof OWN_RIGHTS;
};

/** A chat outside projects is the user's own. */
const OWN_RIGHTS = { startChats: true, rename: true, shareLink: true, delete: true };

type HeaderDialog = "none" | "rename" | "convert" | "delete";

/** The controls of the open chat, in the header of its route, and the dialogs that they open. */
export function MainHeader({ chatId, projectId, rights = OWN_RIGHTS }: MainHeaderProps) {
  const t = useText();
  const queryClient = useQueryClient();
  const currentChatId = useCurrentChat((current) => current.chatId);
  const openChatId = chatId ?? currentChatId;
  const title = useChatTitle(openChatId, projectId);
  const isStored = useIsStored(openChatId);
  const [dialog, setDialog] = useState<HeaderDialog>("none");
  const countNewChat = useCountNewChatForMagic();
  const openDrawer = useDrawer((drawer) => drawer.openDrawer);
  const isInProject = projectId !== undefined;

  const chatActions = useChatActions({
    onError: (action) =>
      showAlert({ title: t(`drawer.chatActionFailed.${action}`), message: t("drawer.actionRefused") }),
    onSettled: () => {
      if (isInProject)
        void queryClient.invalidateQueries({
          queryKey: QOI.ProjectChats(projectId, "MY_THREADS").queryKey,
          exact: true,
        });
    },
  });
  const share = useMutation(
    withCallbacks(MO.ChatShare, {
      onSuccess: (link: string) => shareLink(link),
      onError: (failure: unknown) => {
        logger.error(failure, "ERROR/CHAT/SHARE_FAILED");
        showAlert({ title: t("project.overview.shareChatFailed"), message: describeError(failure) });
      },
    }),
  );

  function startNewChat() {
    const newChat = randomUUID();
    router.replace(isInProject ? projectChatAddress(projectId, { newChat }) : { pathname: "/", params: { newChat } });
  }

  function pressNewChat() {
    if (!isInProject) countNewChat();
    startNewChat();
  }

  function rename(text: string) {
    setDialog("none");
    if (openChatId && text !== "" && text !== title) chatActions.rename(openChatId, text);
  }

  function remove() {
    setDialog("none");
    if (!openChatId) return;
    if (stopAnswering(openChatId)) chatActions.remove(openChatId);
    startNewChat();
  }

  function shareChat() {
    if (!openChatId) return;
    analytics.track({ name: "chat_share_create" });
    share.mutate({ chatId: openChatId, title: title ?? t("drawer.header.shareTitle") });
  }

  return (
    <>
      <MainHeaderToolbars
        chatId={openChatId}
        title={title}
        onOpenDrawer={isInProject ? undefined : openDrawer}
        onAccount={isInProject ? undefined : () => router.navigate("/(settings)/settings")}
        onNewChat={rights.startChats ? pressNewChat : undefined}
        onRename={isStored && rights.rename ? () => setDialog("rename") : undefined}
        onShare={isStored && rights.shareLink ? shareChat : undefined}
        onConvertToProject={isStored && !isInProject ? () => setDialog("convert") : undefined}
        onUsage={() => router.navigate("/usage")}
        onDelete={rights.delete ? () => setDialog("delete") : undefined}
      />
      <PromptDialog
        visible={dialog === "rename"}
        title={t("drawer.renameChat")}
        placeholder={t("drawer.chatTitle")}
        initialValue={title}
        confirmLabel={t("common.rename")}
        onConfirm={rename}
        onCancel={() => setDialog("none")}
      />
      <ConfirmDialog
        visible={dialog === "delete"}
        destructive
        title={t("drawer.deleteChat")}
        message={title ? t("drawer.deleteChatMessage", { title }) : t("drawer.deleteUntitledChatMessage")}
        confirmLabel={t("common.delete")}
        onConfirm={remove}
        onCancel={() => setDialog("none")}
      />
      {openChatId !== undefined && !isInProject && (
        <ConvertChatSheet
          chatId={openChatId}
          title={title}
          isPresented={dialog === "convert"}
          onDismiss={() => setDialog("none")}
        />
      )}
    </>
  );
}
