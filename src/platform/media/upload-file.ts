import { File, Paths, UploadType } from "expo-file-system";

import { randomUUID } from "../device/random-uuid";

export type FileUpload = {
  /** The local file, or a document that another app holds ("content:"). */
  uri: string;
  mimeType: string;
  /** Takes the file as the raw body of a PUT. */
  url: string;
  onProgress: (sent: number, total: number) => void;
  /** Is told the bytes before any of them is sent, and throws to keep the file here. */
  checkSize?: (bytes: number) => void;
};

/** The HTTP status of the answer. The file is read from storage while it is sent. */
export async function uploadFile({ uri, mimeType, url, onProgress, checkSize }: FileUpload): Promise<number> {
  const file = new File(uri);
  // An upload begins with its size, which some apps don't tell of their documents.
  const copy = uri.startsWith("content:") && !file.size ? new File(Paths.cache, randomUUID()) : undefined;
  try {
    if (copy) await file.copy(copy);
    const sized = copy ?? file;
    checkSize?.(sized.size);
    const { status } = await sized.upload(url, {
      httpMethod: "PUT",
      uploadType: UploadType.BINARY_CONTENT,
      headers: { "Content-Type": mimeType },
      mimeType,
      onProgress: ({ bytesSent, totalBytes }) => onProgress(bytesSent, totalBytes),
    });
    return status;
  } finally {
    if (copy?.exists) copy.delete();
  }
}

export async function fileExists(uri: string): Promise<boolean> {
  return new File(uri).exists;
}

/** In bytes. */
export async function fileSize(uri: string): Promise<number> {
  return new File(uri).size;
}
