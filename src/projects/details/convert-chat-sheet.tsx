import { useQuery, useQueryClient } from "@tanstack/react-query";

import { MO } from "@/api/mutations";
import type { ProjectDetails } from "@/api/project-details";
import { QO } from "@/api/queries";
import { findOpenChat } from "@/chat/turn/open-chat";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { useText } from "@/i18n";

import { projectAddress, useReplaceScreen } from "../addresses";
import { newestMessageId } from "./newest-message";
import { ProjectFormSheet } from "./project-form-sheet";
import { forgetDetails } from "./unsaved-details";

type ConvertChatSheetProps = {
  chatId: string;
  /** The chat's title, if it is known. It is the project's name until the server suggests one. */
  title?: string;
  isPresented: boolean;
  onDismiss: () => void;
};

/** Makes a project of a chat, with a name and a description that the server suggests. */
export function ConvertChatSheet({ chatId, title, isPresented, onDismiss }: ConvertChatSheetProps) {
  const t = useText();
  const client = useQueryClient();
  const replaceScreen = useReplaceScreen();
  const { data: chat } = useQuery({ ...QO.ChatHistoryById(chatId), enabled: isPresented });
  const messageId = chat && newestMessageId(chat.thread);
  const suggestion = useQuery({ ...QO.ProjectSuggestion(chatId, messageId), enabled: isPresented });
  const convert = useMutationWithAlert(MO.ProjectFromChat, "projects.convert.failed", ({ id }) => {
    forgetDetails(chatId);
    const openChat = findOpenChat(chatId);
    if (openChat) openChat.projectId = id;
    // A user who has closed the form is busy with something else, perhaps with the next prompt.
    if (!isPresented) return;
    onDismiss();
    replaceScreen(projectAddress(id));
  });

  function submit(details: ProjectDetails) {
    // The chat leaves the lists from which its title is known, but may stay open.
    client.setQueryData(QO.ChatTitle(chatId).queryKey, title);
    convert.mutate({ ...details, sourceChatId: chatId });
  }

  return (
    <ProjectFormSheet
      draftKey={chatId}
      title={t("projects.convert.title")}
      submitLabel={t("projects.create")}
      initial={{ name: suggestion.data?.title ?? title ?? "", description: suggestion.data?.description ?? "" }}
      isPending={convert.isPending}
      isPreparing={suggestion.isLoading}
      isPresented={isPresented}
      onDismiss={onDismiss}
      onSubmit={submit}
    />
  );
}
