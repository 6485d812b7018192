import { useAttachmentStore } from "@/chat/staged/attachment-store";
import { useChatInput } from "@/chat/store/chat-provider";

/** Whether there is something to send: a text, or staged photos or files. */
export function useCanSend(): boolean {
  const hasText = useChatInput().trim() !== "";
  const hasStaged = useAttachmentStore(({ images, files }) => images.length + files.length > 0);
  return hasText || hasStaged;
}
