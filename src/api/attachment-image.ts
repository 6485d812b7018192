import { t } from "@/i18n";
import { reencodeImage } from "@/platform/reencode-image";
import { fileSize } from "@/platform/upload-file";

import { ACCEPTED_TYPES, fileExtension, isHeic } from "./attachment-accepted-types";
import { isOverSizeLimit, UPLOAD_LIMITS } from "./attachment-limits";
import { UserFacingError } from "./errors";

/** A photo as a picker delivers it. */
export interface PickedImage {
  uri: string;
  fileName: string;
  mimeType: string;
  width?: number;
  height?: number;
}

const LONGEST_SIDE = 2048;

/**
 * The photo as it may be uploaded: itself, or a JPEG of it where its format is not taken or it is too large. Refuses
 * any other with the text to show.
 */
export async function normalisePickedImage(image: PickedImage): Promise<PickedImage> {
  const { fileName, mimeType, uri } = image;
  const type = mimeType.toLowerCase();
  const isAccepted = type.startsWith("image/") && Object.hasOwn(ACCEPTED_TYPES, type);
  if (!isAccepted && !isHeic(fileName, mimeType)) throw new UserFacingError(unsupportedTypeMessage(fileName, mimeType));
  if (isAccepted && !isOverSizeLimit(mimeType, await fileSize(uri))) return image;

  const jpeg = await reencodeImage(uri, sizeWithinLimit(image));
  if (isOverSizeLimit("image/jpeg", await fileSize(jpeg))) {
    throw new UserFacingError(t("attachments.limits.imageTooLarge", { max: UPLOAD_LIMITS.imageMegabytes }));
  }
  return { fileName: fileName.replace(/\.\w+$/, ".jpg"), mimeType: "image/jpeg", uri: jpeg };
}

function sizeWithinLimit({ width = 0, height = 0 }: PickedImage) {
  if (Math.max(width, height) <= LONGEST_SIDE) return undefined;
  return width >= height ? { width: LONGEST_SIDE } : { height: LONGEST_SIDE };
}

function unsupportedTypeMessage(fileName: string, mimeType: string): string {
  const extension = fileExtension(fileName);
  return extension
    ? t("attachments.unsupportedExtension", { extension, fileName })
    : t("attachments.unsupportedMimeType", { fileName, mimeType });
}
