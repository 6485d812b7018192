import { File, Paths, UploadType } from "expo-file-system";

import { randomUUID } from "../device/random-uuid";

export type FileUpload = {
  /** A local file, or a document of another app ("content:"). */
  uri: string;
  mimeType: string;
  /** The file is sent there as the body of a PUT. */
  url: string;
  onProgress: (sent: number, total: number) => void;
  /** Called with the file's size before the upload. If it throws, nothing is sent. */
  checkSize?: (bytes: number) => void;
};

/** Uploads a file without loading it into memory, and returns the HTTP status of the response. */
export async function uploadFile({ uri, mimeType, url, onProgress, checkSize }: FileUpload): Promise<number> {
  const file = new File(uri);
  // An upload needs the size, which some apps don't provide for their documents.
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
