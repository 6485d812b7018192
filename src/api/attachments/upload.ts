import { t } from "@/i18n";
import { randomUUID } from "@/platform/device/random-uuid";
import { uploadFile } from "@/platform/media/upload-file";

import { UserFacingError } from "../errors";
import { sendOrRepeat } from "../mutations/define-mutation";
import { postV1UserGetPresignedUrl, postV2UserUpload } from "../operations";
import { createAccountCheck, LONG_REQUEST } from "../send-as-user";
import { normalisePickedImage, refuseOverSizeLimit, type PickedImage } from "./accepted-files";
import { isZephalChatAttachment, type Attachment, type AttachmentType, type ChatAttachment } from "./attachment";

/** The progress of an upload to the vault or a project. */
export type UploadStatus = {
  status: "gettingPresignedUrl" | "uploading" | "processing" | "failed";
  /** In whole percent. */
  uploadProgress: number;
  /** The text to show when the upload has failed. */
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

/** Where to send a file, and its name and type there. */
type SignedUrl = {
  url: string;
  contentType: string;
  fileName: string;
};

/** Uploads a file to a project or, without one, to the vault. The caller has to check its type and size. */
export async function uploadAttachment(
  file: UploadedFile,
  { projectId }: { projectId?: string },
  onStatus: (status: Pick<UploadStatus, "status" | "uploadProgress">) => void,
): Promise<void> {
  const checkAccount = createAccountCheck();
  onStatus({ status: "gettingPresignedUrl", uploadProgress: 0 });
  const target = await requestSignedUrl(file);
  if (!target) throw new Error("Zephal did not return an upload URL.");

  onStatus({ status: "uploading", uploadProgress: 0 });
  await putWithProgress(target.url, file.uri, target.contentType, (uploadProgress) =>
    onStatus({ status: "uploading", uploadProgress }),
  );

  onStatus({ status: "processing", uploadProgress: 100 });
  const kind = isImage(file) ? "IMAGE" : "FILE";
  // The id stays the same, so the server doesn't store the file twice.
  await sendOrRepeat(() =>
    projectId
      ? register(checkAccount, file, target, kind, { projectId })
      : register(checkAccount, file, target, `GLOBAL_${kind}`, {}),
  );
}

/** Uploads a photo or another file for a chat message. The progress goes from 0 to 1. */
export async function uploadChatAttachment(
  input: PickedImage,
  chatId: string,
  onProgress?: (fraction: number) => void,
): Promise<ChatAttachment> {
  const checkAccount = createAccountCheck();
  const kind = isImage(input) ? "image" : "file";
  const { fileName, mimeType, uri } = kind === "image" ? await normalisePickedImage(input) : input;
  // Each attempt needs a new id: the server may have stored the last one.
  const file = { id: randomUUID(), fileName, mimeType, uri };

  const target = await requestSignedUrl(file);
  if (!target) throw new Error(`Zephal did not return a ${kind} upload URL.`);
  try {
    await putWithProgress(
      target.url,
      uri,
      target.contentType,
      (percent) => onProgress?.(percent / 100),
      // Checked here too, because a picker doesn't always report the size.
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

/** Sends a local file to a presigned URL, which needs no token. The progress is in whole percent. */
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
  // The upload continues after a sign-out, and the next user must not get the file.
  checkAccount();
  const { data } = await postV2UserUpload({
    body: { attachment: { fileName, gcsId, id, mimeType, url, type }, language: "ENGLISH", ...destination },
    // The server reads a file for the vault or a project before it responds.
    ...("chatId" in destination ? undefined : LONG_REQUEST),
    throwOnError: true,
  });
  return data.data?.attachment;
}
