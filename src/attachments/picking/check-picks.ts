import { acceptedTypeOf, isOverSizeLimit, UPLOAD_LIMITS } from "@/api/attachments";
import { t } from "@/i18n";
import type { AlertContent } from "@/platform/alert";
import type { PickedFile } from "@/platform/pickers";

import { batchLimitMessage, isImageType, type AttachmentCounts } from "./attachment-counts";

type Room = {
  sent: AttachmentCounts;
  staged: AttachmentCounts;
  isVideoModel: boolean;
};

type CheckedPicks<Pick> = {
  /** With the type under which each goes up. */
  accepted: Pick[];
  /** What to tell the user about the others. */
  refusal?: AlertContent;
};

/** Which of the picked files may join the prompt. A batch that is too large for the chat is refused as a whole. */
export function checkPicks<Pick extends PickedFile>(picks: readonly Pick[], room: Room): CheckedPicks<Pick> {
  const unsupported = picks.filter(({ name, mimeType }) => !acceptedTypeOf(name, mimeType));
  const supported = picks.flatMap((pick) => {
    const mimeType = acceptedTypeOf(pick.name, pick.mimeType);
    return mimeType ? [{ ...pick, mimeType }] : [];
  });
  const isTooLarge = ({ mimeType, size }: PickedFile) => isOverSizeLimit(mimeType, size);
  const accepted = supported.filter((pick) => !isTooLarge(pick));

  const adding = { files: accepted.length, images: accepted.filter(({ mimeType }) => isImageType(mimeType)).length };
  const limit = batchLimitMessage({ ...room, adding });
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
      message: t("attachments.limits.tooLarge", {
        imageMax: UPLOAD_LIMITS.imageMegabytes,
        fileMax: UPLOAD_LIMITS.fileMegabytes,
        names: namesOf(tooLarge),
      }),
    };
  }
  return undefined;
}
