const IMAGE_TYPES = ["IMAGE", "GLOBAL_IMAGE", "GEN_IMAGE", "GLOBAL_GEN_IMAGE", "CONNECTED_APP_IMAGE"] as const;
const CHAT_FILE_TYPES = ["FILE", "GLOBAL_FILE", "CONNECTED_APP_FILE"] as const;

export type AttachmentImageType = (typeof IMAGE_TYPES)[number];
export type AttachmentLinkType = "LINK" | "GLOBAL_LINK" | "WEB_PAGE" | "WEB_ACCESS_GEN_LINK";
export type AttachmentFileType = (typeof CHAT_FILE_TYPES)[number] | "PASTED_TEXT_FILE";
export type AttachmentType = AttachmentImageType | AttachmentLinkType | AttachmentFileType;

/** The server's record of a file, an image or a link. */
export interface Attachment {
  id: string;
  type: AttachmentType;
  fileName?: string;
  mimeType?: string;
  url?: string;
  /** The name of the stored object. Empty for a local preview that has not been uploaded yet. */
  gcsId?: string;
  title?: string;
  favicon?: string;
  metadata?: { size?: number | null } | null;
}

export type ImageAttachment = Attachment & { type: AttachmentImageType };
export type FileAttachment = Attachment & { type: (typeof CHAT_FILE_TYPES)[number] };
/** The attachments that belong on a chat message; links are none of them. */
export type ChatAttachment = ImageAttachment | FileAttachment;

export function isZephalImageAttachment(attachment: Attachment): attachment is ImageAttachment {
  return IMAGE_TYPES.some((type) => type === attachment.type);
}

export function isZephalFileAttachment(attachment: Attachment): attachment is FileAttachment {
  return CHAT_FILE_TYPES.some((type) => type === attachment.type);
}

export function isZephalChatAttachment(attachment: Attachment): attachment is ChatAttachment {
  return isZephalImageAttachment(attachment) || isZephalFileAttachment(attachment);
}
