import { isPreviewAttachment } from "../staged/local-previews";
import type { ThreadMessage } from "../tree/message-tree";
import type { ChatSession } from "./chat-session";

/** Waits for a prompt's uploads, and puts them in the place of their previews. */
export async function settleTurnAttachments(
  { chatStore, staged }: ChatSession,
  { id, attachments = [] }: ThreadMessage,
): Promise<void> {
  const previews = attachments.filter(isPreviewAttachment);
  if (previews.length === 0) return;
  const uploaded = await staged.getState().settleUploads(previews.map((preview) => preview.id));
  const settled = [...attachments.filter((attachment) => !isPreviewAttachment(attachment)), ...uploaded];
  chatStore.getState().updateMessage(id, (prompt) => ({ ...prompt, attachments: settled }));
}
