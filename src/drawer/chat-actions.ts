import { useQueryClient } from "@tanstack/react-query";

import { markDeleted, MO, withCallbacks } from "@/api/mutations";
import type { ChatHistoryItem } from "@/api/records";
import { forgetChat, abortAnswer } from "@/chat/turn/open-chat";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { logger } from "@/utils/logger";

type ChatAction = "pin" | "unpin" | "rename" | "delete";

const logFailure = (action: ChatAction) => ({
  onError: (failure: unknown) => logger.error(failure, "ERROR/DRAWER/CHAT_MUTATION_FAILED", { action }),
});

const forgetDeleted = (_response: unknown, { path }: { path: { chatId: string } }) => forgetChat(path.chatId);

/**
 * What can be done to a chat. Each call returns at once, and the lists show the change. If it fails, they no longer do,
 * and the user gets a notice.
 */
export function useChatActions() {
  const client = useQueryClient();
  const pin = useMutationWithAlert(withCallbacks(MO.ChatPin, logFailure("pin")), "drawer.chatActionFailed.pin");
  const unpin = useMutationWithAlert(withCallbacks(MO.ChatUnpin, logFailure("unpin")), "drawer.chatActionFailed.unpin");
  const rename = useMutationWithAlert(
    withCallbacks(MO.ChatRename, logFailure("rename")),
    "drawer.chatActionFailed.rename",
  );
  const remove = useMutationWithAlert(
    withCallbacks(MO.ChatDelete, logFailure("delete")),
    "drawer.chatActionFailed.delete",
    forgetDeleted,
  );
  const removeFromProject = useMutationWithAlert(
    withCallbacks(MO.ProjectChatDelete, logFailure("delete")),
    "drawer.chatActionFailed.delete",
    forgetDeleted,
  );
  return {
    pin: (chat: ChatHistoryItem) => pin.mutate({ chat }),
    unpin: (chat: ChatHistoryItem) => unpin.mutate({ chat }),
    rename: (chatId: string, title: string) => rename.mutate({ chatId, title }),
    remove: (chatId: string, projectId?: string) => {
      // The server doesn't have the chat, unless its first prompt still arrives there.
      if (!abortAnswer(chatId)) markDeleted(client, chatId);
      else if (projectId) removeFromProject.mutate({ path: { chatId }, query: { projectId } });
      else remove.mutate({ path: { chatId } });
    },
  };
}
