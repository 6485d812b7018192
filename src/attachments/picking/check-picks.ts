import {
  isZephalImageAttachment,
  UPLOAD_LIMITS,
  acceptedTypeOf,
  isOverSizeLimit,
  tooLargeMessage,
} from "@/api/attachments";
import type { StagedItemsStore } from "@/chat/staged/staged-items";
import { attachmentsIn, type Conversation } from "@/chat/tree/conversation";
import type { ChatSession } from "@/chat/turn/chat-session";
import type { AlertContent } from "@/design/dialogs/show-alert";
import { t } from "@/i18n";
import { useModel } from "@/models/model-store";
import type { PickedFile } from "@/platform/media/pickers";

export type AttachmentCounts = {
  /** Of any kind, images included. */
  files: number;
  images: number;
};

type Staged = Pick<ReturnType<StagedItemsStore["getState"]>, "files" | "images" | "uploads">;

/** What decides how many more attachments a chat may take. */
type AttachmentUse = {
  /** Already in the chat. */
  sent: AttachmentCounts;
  staged: AttachmentCounts;
  isVideoModel: boolean;
};

export const isImageType = (mimeType: string) => mimeType.startsWith("image/");

/** Counts every branch: a prompt that was edited brings its attachments along again. */
export function sentAttachmentCount(conversation: Pick<Conversation, "saved" | "local">): AttachmentCounts {
  const sent = attachmentsIn(conversation);
  return { files: sent.length, images: sent.filter(isZephalImageAttachment).length };
}

/** Files that failed to upload don't count. */
export function stagedAttachmentCount({ files, images, uploads }: Staged): AttachmentCounts {
  const staged = [...images, ...files].filter(({ id }) => uploads[id]?.status !== "failed");
  return { files: staged.length, images: staged.filter(({ mimeType }) => isImageType(mimeType)).length };
}

/** To be called after a picker has closed: the chat may have loaded while it was open. */
export const attachmentUseOf = ({ chatStore, staged }: ChatSession): AttachmentUse => ({
  sent: sentAttachmentCount(chatStore.getState()),
  staged: stagedAttachmentCount(staged.getState()),
  isVideoModel: useModel.getState().selectedMediaModel?.kind === "video",
});

/** Why these can't join the chat, or null when they fit. */
export function batchLimitMessage(
  adding: AttachmentCounts,
  { sent, staged, isVideoModel }: AttachmentUse,
): string | null {
  const { filesPerChat, imagesForVideo } = UPLOAD_LIMITS;
  if (sent.files + staged.files + adding.files > filesPerChat) {
    return t("attachments.limits.chatFull", { max: filesPerChat });
  }
  if (isVideoModel && sent.images + staged.images + adding.images > imagesForVideo) {
    return t("attachments.limits.videoImages", { max: imagesForVideo });
  }
  return null;
}

type CheckedPicks<Picked> = {
  /** Each with the type that it is uploaded as. */
  accepted: Picked[];
  /** The notice for the user about the others. */
  refusal?: AlertContent;
};

/** Which of the picked files may join the prompt. A batch that is too large for the chat is refused as a whole. */
export function checkPicks<Picked extends PickedFile>(
  picks: readonly Picked[],
  attachmentUse: AttachmentUse,
): CheckedPicks<Picked> {
  const unsupported = picks.filter(({ name, mimeType }) => !acceptedTypeOf(name, mimeType));
  const supported = picks.flatMap((pick) => {
    const mimeType = acceptedTypeOf(pick.name, pick.mimeType);
    return mimeType ? [{ ...pick, mimeType }] : [];
  });
  const isTooLarge = ({ mimeType, size }: PickedFile) => isOverSizeLimit(mimeType, size);
  const accepted = supported.filter((pick) => !isTooLarge(pick));

  const adding = { files: accepted.length, images: accepted.filter(({ mimeType }) => isImageType(mimeType)).length };
  const limit = batchLimitMessage(adding, attachmentUse);
  if (limit) return { accepted: [], refusal: { title: limit } };
  return { accepted, refusal: refusalOf(unsupported, supported.filter(isTooLarge)) };
}

const namesOf = (picks: readonly PickedFile[]) => picks.map(({ name }) => name).join(", ");

function refusalOf(unsupported: readonly PickedFile[], tooLarge: readonly PickedFile[]): AlertContent | undefined {
  if (unsupported.length > 0) {
    return {
      title: t("attachments.limits.unsupportedTitle"),
      message: t("attachments.limits.unsupported", { names: namesOf(unsupported) }),
    };
  }
  if (tooLarge.length > 0) {
    return {
      title: t("attachments.limits.tooLargeTitle"),
      message: tooLargeMessage(namesOf(tooLarge)),
    };
  }
  return undefined;
}
