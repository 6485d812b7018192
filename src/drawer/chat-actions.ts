import { endDeletion, MO, withCallbacks } from "@/api/mutations";
import { forgetChat, stopAnswering } from "@/chat/turn/open-chat";
import { useChange } from "@/design/dialogs/use-change";
import { logger } from "@/utils/logger";

type ChatAction = "pin" | "unpin" | "rename" | "delete";

const report = (action: ChatAction) => ({
  onError: (failure: unknown) => logger.error(failure, "ERROR/DRAWER/CHAT_MUTATION_FAILED", { action }),
});

/**
 * What can be done to a chat. Each call returns at once; the lists show the change before the server answers, and the
 * user is told when it was not made.
 */
export function useChatActions() {
  const pin = useChange(withCallbacks(MO.ChatPin, report("pin")), "drawer.chatActionFailed.pin");
  const unpin = useChange(withCallbacks(MO.ChatUnpin, report("unpin")), "drawer.chatActionFailed.unpin");
  const rename = useChange(withCallbacks(MO.ChatRename, report("rename")), "drawer.chatActionFailed.rename");
  const remove = useChange(
    withCallbacks(MO.ChatDelete, report("delete")),
    "drawer.chatActionFailed.delete",
    (_response, { path }) => forgetChat(path.chatId),
  );
  return {
    pin: (chatId: string) => pin.mutate({ body: { chatId } }),
    unpin: (chatId: string) => unpin.mutate({ body: { chatId } }),
    rename: (chatId: string, title: string) => rename.mutate({ chatId, title }),
    remove: (chatId: string) => {
      if (stopAnswering(chatId)) remove.mutate({ path: { chatId } });
      // A prompt that seemed lost may still arrive.
      else endDeletion([chatId]);
    },
  };
}
