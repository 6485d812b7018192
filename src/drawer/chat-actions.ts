import { useQueryClient, type UseMutationOptions } from "@tanstack/react-query";

import { isReplaced, MO, showMadeChanges, UnseenChatsError, withCallbacks } from "@/api/mutations";
import type { ChatFolder, ChatHistoryItem } from "@/api/records";
import { forgetChat, abortAnswer } from "@/chat/turn/open-chat";
import { showFailure } from "@/design/dialogs/show-failure";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import type { TextKey } from "@/i18n";
import { logger } from "@/utils/logger";

type FailureTitle = Extract<TextKey, `drawer.${"chat" | "folder"}ActionFailed.${string}`>;

/** Returns the function that makes one kind of change. A failure is logged, and opens an alert with the given title. */
function useAction<Result, Variables, Snapshot>(
  change: UseMutationOptions<Result, Error, Variables, Snapshot>,
  failureTitle: FailureTitle,
  onSuccess?: (result: Result, variables: Variables) => void,
): (variables: Variables) => void {
  const [, group, action] = failureTitle.split(".");
  const tag = group === "chatActionFailed" ? "CHAT_MUTATION_FAILED" : "FOLDER_MUTATION_FAILED";
  const onError = (failure: Error) => {
    if (!(failure instanceof UnseenChatsError)) logger.error(failure, `ERROR/DRAWER/${tag}`, { action });
  };
  return useMutationWithAlert(withCallbacks(change, { onError }), failureTitle, onSuccess).mutate;
}

const forgetDeleted = (_response: unknown, { path }: { path: { chatId: string } }) => forgetChat(path.chatId);

/** What can be done to a chat. Each call returns at once, and the lists show the change, unless it fails. */
export function useChatActions() {
  const client = useQueryClient();
  const pin = useAction(MO.ChatPin, "drawer.chatActionFailed.pin");
  const unpin = useAction(MO.ChatUnpin, "drawer.chatActionFailed.unpin");
  const rename = useAction(MO.ChatRename, "drawer.chatActionFailed.rename");
  const remove = useAction(MO.ChatDelete, "drawer.chatActionFailed.delete", forgetDeleted);
  const removeFromProject = useAction(MO.ProjectChatDelete, "drawer.chatActionFailed.delete", forgetDeleted);
  return {
    pin: (chat: ChatHistoryItem) => pin({ chat }),
    unpin: (chat: ChatHistoryItem) => unpin({ chat }),
    rename: (chatId: string, title: string) => rename({ chatId, title }),
    remove: (chatId: string, projectId?: string) => {
      // The server doesn't have the chat, unless its first prompt still arrives there.
      if (!abortAnswer(chatId)) void showMadeChanges(client, [{ type: "delete", id: chatId }]);
      else if (projectId) removeFromProject({ path: { chatId }, query: { projectId } });
      else remove({ path: { chatId } });
    },
  };
}

type FolderActionsOptions = {
  onDeleted: (chatIds: readonly string[]) => void;
  /** The folder wasn't deleted, because it holds chats that the user hasn't seen. */
  onUnseenChats: (folderId: string) => void;
};

/** The same for folders. */
export function useFolderActions({ onDeleted, onUnseenChats }: FolderActionsOptions) {
  const move = useAction(MO.FolderMove, "drawer.folderActionFailed.move");
  const createFailed = "drawer.folderActionFailed.create";
  const creation = withCallbacks(MO.FolderCreate, {
    onError: (failure, variables) => {
      // The user still expects the folder when its chat has gone elsewhere.
      if (isReplaced(variables)) showFailure(createFailed, failure);
    },
  });
  const create = useAction(creation, createFailed, ({ id, isMoved }, variables) => {
    // Once more, so that a failure is told. Not if the user has moved or deleted the chat meanwhile.
    if (variables.chat && !isMoved && !isReplaced(variables)) move({ chat: variables.chat, to: id });
  });
  const rename = useAction(MO.FolderRename, "drawer.folderActionFailed.rename");
  const deletion = withCallbacks(MO.FolderDelete, {
    onError: (failure, folder) => {
      if (failure instanceof UnseenChatsError) onUnseenChats(folder.id);
    },
  });
  const remove = useAction(deletion, "drawer.folderActionFailed.delete", (chatIds) => {
    chatIds.forEach(forgetChat);
    onDeleted(chatIds);
  });
  return {
    /** Moves the chat, if one is given, into the new folder. */
    create: (name: string, chat?: ChatHistoryItem) => create({ name, chat }),
    rename: (folderId: string, name: string) => rename({ folderId, name }),
    move,
    remove: ({ id, chats }: ChatFolder) => remove({ id, chats }),
  };
}
