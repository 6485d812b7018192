/*
 * Sorts attachments into images and files by their `type`. The lists serve both the static types
 * and the guards, so a kind added to a list reaches both.
 */
import type { Attachment } from "./records";

const IMAGE_TYPES = ["IMAGE", "GLOBAL_IMAGE", "GEN_IMAGE", "GLOBAL_GEN_IMAGE", "CONNECTED_APP_IMAGE"] as const;
const CHAT_FILE_TYPES = ["FILE", "GLOBAL_FILE", "CONNECTED_APP_FILE"] as const;

export type { Attachment };
export type AttachmentType = Attachment["type"];
export type ImageAttachment = Attachment & { type: (typeof IMAGE_TYPES)[number] };
export type FileAttachment = Attachment & { type: (typeof CHAT_FILE_TYPES)[number] };
/** The attachments that belong on a chat message; links are none of them. */
export type ChatAttachment = ImageAttachment | FileAttachment;

/**
 * Compares with `some`, because `includes` on this tuple would accept only the image types as its
 * argument, not every `AttachmentType`.
 */
export function isZephalImageAttachment(attachment: Attachment): attachment is ImageAttachment {
  return IMAGE_TYPES.some((type) => type === attachment.type);
}

export function isZephalFileAttachment(attachment: Attachment): attachment is FileAttachment {
  return CHAT_FILE_TYPES.some((type) => type === attachment.type);
}

export function isZephalChatAttachment(attachment: Attachment): attachment is ChatAttachment {
  return isZephalImageAttachment(attachment) || isZephalFileAttachment(attachment);
}
