import { t } from "@/i18n";
import { randomUUID } from "@/platform/device/random-uuid";
import { uploadFile } from "@/platform/media/upload-file";

import { UserFacingError } from "../errors";
import { postV1UserGetPresignedUrl, postV2UserUpload } from "../operations";
import { holdAccount, LONG_WORK } from "../send-as-user";
import { normalisePickedImage, refuseOverSizeLimit, type PickedImage } from "./accepted-files";
import { isZephalChatAttachment, type Attachment, type AttachmentType, type ChatAttachment } from "./attachment";

/** The progress of an upload to the vault or a project. */
export type UploadStatus = {
  status: "gettingPresignedUrl" | "uploading" | "processing" | "failed";
  /** In whole percent. */
  uploadProgress: number;
  /** For the user. */
  error?: string;
};

export function uploadStatusLabel({ status, uploadProgress, error }: UploadStatus): string | undefined {
  switch (status) {
    case "gettingPresignedUrl":
      return t("attachments.status.preparing");
    case "uploading":
      return t("attachments.status.uploading", { progress: uploadProgress });
    case "processing":
      return t("attachments.status.processing");
    case "failed":
      return error ?? t("attachments.status.failed");
  }
}

export type UploadedFile = {
  id: string;
  fileName: string;
  mimeType: string;
  /** The local file. */
  uri: string;
};

/** Where the storage takes a file, and under which name and type. */
type SignedUrl = {
  url: string;
  contentType: string;
  fileName: string;
};

/** Uploads to a project or, without one, to the vault. Sends what it is given: callers check type and size. */
export async function uploadAttachment(
  file: UploadedFile,
  { projectId }: { projectId?: string },
  onStatus: (status: Pick<UploadStatus, "status" | "uploadProgress">) => void,
): Promise<void> {
  const checkAccount = holdAccount();
  onStatus({ status: "gettingPresignedUrl", uploadProgress: 0 });
  const target = await requestSignedUrl(file);
  if (!target) throw new Error("Zephal did not return an upload URL.");

  onStatus({ status: "uploading", uploadProgress: 0 });
  await putWithProgress(target.url, file.uri, target.contentType, (uploadProgress) =>
    onStatus({ status: "uploading", uploadProgress }),
  );

  onStatus({ status: "processing", uploadProgress: 100 });
  const kind = isImage(file) ? "IMAGE" : "FILE";
  await (projectId
    ? register(checkAccount, file, target, kind, { projectId })
    : register(checkAccount, file, target, `GLOBAL_${kind}`, {}));
}

/** Uploads a photo or another file for a message of a chat. Reports fractions of 1. */
export async function uploadChatAttachment(
  input: PickedImage,
  chatId: string,
  onProgress?: (fraction: number) => void,
): Promise<ChatAttachment> {
  const checkAccount = holdAccount();
  const kind = isImage(input) ? "image" : "file";
  const { fileName, mimeType, uri } = kind === "image" ? await normalisePickedImage(input) : input;
  // A new one for each try: the backend may know the last one already.
  const file = { id: randomUUID(), fileName, mimeType, uri };

  const target = await requestSignedUrl(file);
  if (!target) throw new Error(`Zephal did not return a ${kind} upload URL.`);
  try {
    await putWithProgress(
      target.url,
      uri,
      target.contentType,
      (percent) => onProgress?.(percent / 100),
      // The picker may not have been told.
      (bytes) => refuseOverSizeLimit(file, bytes),
    );
  } catch (cause) {
    if (cause instanceof UserFacingError) throw cause;
    throw new Error(kind === "image" ? "Image upload failed." : "File upload failed.", { cause });
  }

  const type = kind === "image" ? "IMAGE" : "FILE";
  const attachment = await register(checkAccount, file, target, type, { chatId, backgroundTask: true });
  if (!attachment || !isZephalChatAttachment(attachment)) {
    throw new Error(`Zephal returned an unexpected attachment for a ${kind} upload.`);
  }
  return attachment;
}

/** Sends a local file to a presigned address, which is complete in itself. Reports whole percent. */
export async function putWithProgress(
  url: string,
  uri: string,
  mimeType: string,
  onProgress: (percent: number) => void,
  checkSize?: (bytes: number) => void,
): Promise<void> {
  const status = await uploadFile({
    uri,
    mimeType,
    url,
    checkSize,
    onProgress: (sent, total) => {
      if (total > 0) onProgress(Math.round((sent / total) * 100));
    },
  });
  if (status < 200 || status >= 300) throw new Error(`Upload failed (${status}).`);
}

const isImage = ({ mimeType }: { mimeType: string }) => mimeType.startsWith("image/");

async function requestSignedUrl({ id, fileName, mimeType }: UploadedFile): Promise<SignedUrl | undefined> {
  const { data } = await postV1UserGetPresignedUrl({
    body: { files: [{ id, name: fileName, type: mimeType }] },
    throwOnError: true,
  });
  return data.data.signedUrls[id];
}

async function register(
  checkAccount: () => void,
  { id, fileName, mimeType }: UploadedFile,
  { url, fileName: gcsId }: SignedUrl,
  type: AttachmentType,
  destination: { projectId?: string } | { chatId: string; backgroundTask: true },
): Promise<Attachment | undefined> {
  // An upload goes on when its user signs out. The file must not end up with the next one.
  checkAccount();
  const { data } = await postV2UserUpload({
    body: { attachment: { fileName, gcsId, id, mimeType, url, type }, language: "ENGLISH", ...destination },
    // Of a file for the vault or a project the service reads all before it answers.
    ...("chatId" in destination ? undefined : LONG_WORK),
    throwOnError: true,
  });
  return data.data.attachment;
}
