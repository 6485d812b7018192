/*
 * Decides what the header offers for the open chat and carries out the choices. The route's chat,
 * the project and the user's rights determine which handlers go to the toolbars; an undefined
 * handler stands for an action that isn't available. A choice in the menu either acts at once, as
 * sharing does, or sets the one dialog state, which the dialogs below read. Starting a new chat
 * and deleting the open one both end in a route with a fresh id.
 */
import { router } from "expo-router";
import { useState } from "react";

import { MO, withCallbacks } from "@/api/mutations";
import { useCountNewChatForMagic } from "@/chat/count-new-chat";
import { useCurrentChat } from "@/chat/store/current-chat";
import { findOpenChat } from "@/chat/turn/open-chat";
import { shareLink } from "@/design/dialogs/share-link";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { useDrawer } from "@/design/panels/drawer-state";
import { useChatActions } from "@/drawer/chat-actions";
import { ChatDialogs } from "@/drawer/chat-dialogs";
import { useText } from "@/i18n";
import { randomUUID } from "@/platform/device/random-uuid";
import { projectAddress, projectChatAddress } from "@/projects/addresses";
import { ConvertChatSheet } from "@/projects/details/convert-chat-sheet";
import { analytics } from "@/utils/analytics";
import { logger } from "@/utils/logger";

import { useChatTitle } from "./chat-title";
import { MainHeaderToolbars } from "./main-header-toolbars";
import { useIsSaved } from "./use-is-saved";

type MainHeaderProps = {
  /** The saved chat of the route. A new chat has none until its first prompt is sent. */
  chatId?: string;
  /**
   * Its presence replaces the drawer button with a back button, and takes away the account button
   * and the conversion to a project.
   */
  projectId?: string;
  /** What this user may do with the chat. */
  rights?: typeof OWN_RIGHTS;
};

/** A chat outside projects is the user's own. */
const OWN_RIGHTS = { startChats: true, rename: true, shareLink: true, delete: true };

/**
 * The first two are kinds that ChatDialogs shows; "convert" belongs to ConvertChatSheet, so it is
 * filtered out below.
 */
type HeaderDialog = "chat-rename" | "chat-delete" | "convert";

/** The controls of the open chat, in the header of its route, and the dialogs that they open. */
export function MainHeader({ chatId, projectId, rights = OWN_RIGHTS }: MainHeaderProps) {
  const t = useText();
  const currentChatId = useCurrentChat((current) => current.chatId);
  // The route's id wins. A chat begun on this screen has no id in the route, so after its first
  // prompt it is found through the current chat.
  const openChatId = chatId ?? currentChatId;
  const title = useChatTitle(openChatId, projectId);
  const isSaved = useIsSaved(openChatId);
  // A single value, so that two dialogs can't be open together.
  const [dialog, setDialog] = useState<HeaderDialog | null>(null);
  const countNewChat = useCountNewChatForMagic();
  const openDrawer = useDrawer((drawer) => drawer.openDrawer);
  const isInProject = projectId !== undefined;

  const chatActions = useChatActions();
  const share = useMutationWithAlert(
    withCallbacks(MO.ChatShare, { onError: (failure) => logger.error(failure, "ERROR/CHAT/SHARE_FAILED") }),
    "project.overview.shareChatFailed",
    (link) => shareLink(link),
  );

  function startNewChat() {
    const newChat = randomUUID();
    // The new id makes the params differ even when the route is the same; in a project it is the
    // key that mounts a fresh chat. Replacing keeps the chat that was left out of the back
    // history.
    router.replace(isInProject ? projectChatAddress(projectId, { newChat }) : { pathname: "/", params: { newChat } });
  }

  function pressNewChat() {
    // Must run before the navigation, since the count looks at the route and the chat that are
    // being left. Chats in projects don't count.
    if (!isInProject) countNewChat();
    startNewChat();
  }

  function remove() {
    if (openChatId) chatActions.remove(openChatId);
    // Calls startNewChat and not pressNewChat, so that a deletion doesn't count as a new chat
    // started by the user.
    startNewChat();
  }

  function saveAsProject() {
    // The form may have been closed before the project was made.
    const savedAs = findOpenChat(openChatId)?.projectId;
    // A project that already exists is opened, so the same chat isn't converted twice.
    if (savedAs) router.push(projectAddress(savedAs));
    else setDialog("convert");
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
        onRename={isSaved && rights.rename ? () => setDialog("chat-rename") : undefined}
        onShare={isSaved && rights.shareLink ? shareChat : undefined}
        onConvertToProject={isSaved && !isInProject ? saveAsProject : undefined}
        onUsage={() => router.navigate("/usage")}
        onDelete={rights.delete ? () => setDialog("chat-delete") : undefined}
      />
      <ChatDialogs
        dialog={
          openChatId === undefined || dialog === null || dialog === "convert"
            ? null
            : { kind: dialog, chat: { id: openChatId, title } }
        }
        onSubmitName={(newTitle) => openChatId && chatActions.rename(openChatId, newTitle)}
        onDelete={remove}
        onClose={() => setDialog(null)}
      />
      {openChatId !== undefined && !isInProject && (
        <ConvertChatSheet
          chatId={openChatId}
          title={title}
          isPresented={dialog === "convert"}
          onDismiss={() => setDialog(null)}
        />
      )}
    </>
  );
}
