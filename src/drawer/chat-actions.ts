import { useMutation } from "@tanstack/react-query";

import { MO, withCallbacks } from "@/api/mutations";
import { forgetChat } from "@/chat/turn/open-chat";
import { logger } from "@/utils/logger";

export type ChatAction = "pin" | "unpin" | "rename" | "delete";

type ChatActionCallbacks = {
  /** The lists are as before by then, and the failure is logged. */
  onError?: (action: ChatAction) => void;
  /** The server has answered, for good or ill. */
  onSettled?: (action: ChatAction) => void;
};

/** What can be done to a stored chat. Each call returns at once; the lists show the change before the server answers. */
export function useChatActions({ onError, onSettled }: ChatActionCallbacks) {
  const callbacks = (action: ChatAction) => ({
    onError: (failure: unknown) => {
      logger.error(failure, "ERROR/DRAWER/CHAT_MUTATION_FAILED", { action });
      onError?.(action);
    },
    onSettled: () => onSettled?.(action),
  });
  const pin = useMutation(withCallbacks(MO.ChatPin, callbacks("pin")));
  const unpin = useMutation(withCallbacks(MO.ChatUnpin, callbacks("unpin")));
  const rename = useMutation(withCallbacks(MO.ChatRename, callbacks("rename")));
  const remove = useMutation(
    withCallbacks(MO.ChatDelete, {
      ...callbacks("delete"),
      onSuccess: (_answer, { path }: { path: { chatId: string } }) => forgetChat(path.chatId),
    }),
  );
  return {
    pin: (chatId: string) => pin.mutate({ body: { chatId } }),
    unpin: (chatId: string) => unpin.mutate({ body: { chatId } }),
    rename: (chatId: string, title: string) => rename.mutate({ chatId, title }),
    remove: (chatId: string) => remove.mutate({ path: { chatId } }),
  };
}
