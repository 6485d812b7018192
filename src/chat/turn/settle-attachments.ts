import type { Attachment, ChatAttachment } from "@/api/attachments";

import type { PendingFile } from "../staged/staged-items";
import type { ChatSession } from "./chat-session";

/** Stands in a prompt for a photo or file that is still being uploaded. */
export const previewAttachment = ({ id, fileName, mimeType, uri }: PendingFile): ChatAttachment => ({
  id,
  fileName,
  mimeType,
  url: uri,
  type: mimeType.startsWith("image/") ? "IMAGE" : "FILE",
  gcsId: "",
});

export const isPreviewAttachment = ({ gcsId }: Attachment) => gcsId === "";

/** Waits for a prompt's uploads, puts them in the place of their previews and gives what is to be sent. */
export async function settleTurnAttachments(
  { chatStore, staged }: ChatSession,
  promptId: string,
  attachments: ChatAttachment[],
): Promise<ChatAttachment[]> {
  const previews = attachments.filter(isPreviewAttachment);
  if (previews.length === 0) return attachments;
  const uploaded = await staged.getState().settleUploads(previews.map(({ id }) => id));
  const settled = [...attachments.filter((attachment) => !isPreviewAttachment(attachment)), ...uploaded];
  chatStore.getState().updateMessage(promptId, (prompt) => ({ ...prompt, attachments: settled }));
  return settled;
}
