import { useQueryClient } from "@tanstack/react-query";

import { markDeleted, MO, withCallbacks } from "@/api/mutations";
import { forgetChat, abortAnswer } from "@/chat/turn/open-chat";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { logger } from "@/utils/logger";

type ChatAction = "pin" | "unpin" | "rename" | "delete";

const logFailure = (action: ChatAction) => ({
  onError: (failure: unknown) => logger.error(failure, "ERROR/DRAWER/CHAT_MUTATION_FAILED", { action }),
});

/**
 * What can be done to a chat. Each call returns at once. The lists show the change before the server responds; if it
 * fails, they show the old state again and the user gets a notice.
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
    (_response, { path }) => forgetChat(path.chatId),
  );
  return {
    pin: (chatId: string) => pin.mutate({ body: { chatId } }),
    unpin: (chatId: string) => unpin.mutate({ body: { chatId } }),
    rename: (chatId: string, title: string) => rename.mutate({ chatId, title }),
    remove: (chatId: string) => {
      if (abortAnswer(chatId)) remove.mutate({ path: { chatId } });
      // The server doesn't have the chat yet. If its first prompt still arrives there, this note has it deleted then.
      else markDeleted(client, [chatId]);
    },
  };
}
