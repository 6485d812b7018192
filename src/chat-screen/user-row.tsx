/*
 * Renders a prompt of the user, with its attachments split by kind into images and files, each in
 * its "sent" look.
 */
import { ImageAttachments } from "@/answer-content/images/image-attachments";
import { isZephalFileAttachment, isZephalImageAttachment } from "@/api/attachments";
import { getTextFromParts } from "@/chat/parts/message-part";
import type { ThreadMessage } from "@/chat/tree/message-tree";
import { FileAttachments } from "@/conversation/file-attachments";
import { UserMessage } from "@/conversation/user-message";

export function UserRow({ message }: { message: ThreadMessage }) {
  const { attachments = [] } = message;
  const images = attachments.filter(isZephalImageAttachment);
  // Only the id and the name are passed on, and a file without a name gets an empty one, so that
  // the name is always a string.
  const files = attachments.filter(isZephalFileAttachment).map(({ id, fileName = "" }) => ({ id, fileName }));
  return (
    <UserMessage
      message={message}
      text={getTextFromParts(message.parts)}
      attachments={
        <>
          <ImageAttachments images={images} variant="sent" />
          <FileAttachments files={files} variant="sent" />
        </>
      }
    />
  );
}
