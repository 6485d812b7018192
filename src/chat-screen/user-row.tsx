import { isZephalFileAttachment } from "@/api/attachments";
import { getTextFromParts } from "@/chat/parts/message-part";
import type { ThreadMessage } from "@/chat/tree/message-tree";
import { FileAttachments } from "@/conversation/file-attachments";
import { UserMessage } from "@/conversation/user-message";

export function UserRow({ message }: { message: ThreadMessage }) {
  const files = (message.attachments ?? [])
    .filter(isZephalFileAttachment)
    .map(({ id, fileName = "" }) => ({ id, fileName }));
  return (
    <UserMessage
      message={message}
      text={getTextFromParts(message.parts)}
      attachments={files.length > 0 && <FileAttachments files={files} variant="sent" />}
    />
  );
}
