import { isZephalImageAttachment, UPLOAD_LIMITS } from "@/api/attachments";
import type { StagedItemsStore } from "@/chat/staged/staged-items";
import type { MessageTree } from "@/chat/tree/message-tree";
import { t } from "@/i18n";

export type AttachmentCounts = {
  /** Of any kind, images included. */
  files: number;
  images: number;
};

type Staged = Pick<ReturnType<StagedItemsStore["getState"]>, "files" | "images" | "uploads">;

type Batch = {
  adding: AttachmentCounts;
  /** Already in the chat. */
  sent: AttachmentCounts;
  staged: AttachmentCounts;
  isVideoModel: boolean;
};

export const isImageType = (mimeType: string) => mimeType.startsWith("image/");

/** Counts every branch: a prompt that was edited brings its attachments along again. */
export function sentAttachmentCount(tree: MessageTree): AttachmentCounts {
  const sent = [...tree.values()].flatMap(({ role, attachments = [] }) => (role === "user" ? attachments : []));
  return { files: sent.length, images: sent.filter(isZephalImageAttachment).length };
}

/** What failed to upload takes no place. */
export function stagedAttachmentCount({ files, images, uploads }: Staged): AttachmentCounts {
  const staged = [...images, ...files].filter(({ id }) => uploads[id]?.status !== "failed");
  return { files: staged.length, images: staged.filter(({ mimeType }) => isImageType(mimeType)).length };
}

/** Why these can't join the chat, or null when they fit. */
export function batchLimitMessage({ adding, sent, staged, isVideoModel }: Batch): string | null {
  const { filesPerChat, imagesForVideo } = UPLOAD_LIMITS;
  if (sent.files + staged.files + adding.files > filesPerChat) {
    return t("attachments.limits.chatFull", { max: filesPerChat });
  }
  if (isVideoModel && sent.images + staged.images + adding.images > imagesForVideo) {
    return t("attachments.limits.videoImages", { max: imagesForVideo });
  }
  return null;
}
