import { File, Paths, UploadType } from "expo-file-system";

import { randomUUID } from "./random-uuid";

export type FileUpload = {
  /** The local file, or a document that another app holds ("content:"). */
  uri: string;
  mimeType: string;
  /** Takes the file as the raw body of a PUT. */
  url: string;
  onProgress: (sent: number, total: number) => void;
};

/** The HTTP status of the answer. The file is read from storage while it is sent. */
export async function uploadFile({ uri, mimeType, url, onProgress }: FileUpload): Promise<number> {
  const file = await ofKnownSize(new File(uri));
  const { status } = await file.upload(url, {
    httpMethod: "PUT",
    uploadType: UploadType.BINARY_CONTENT,
    headers: { "Content-Type": mimeType },
    mimeType,
    onProgress: ({ bytesSent, totalBytes }) => onProgress(bytesSent, totalBytes),
  });
  return status;
}

/** An upload begins with its size, which some apps don't tell of their documents. */
async function ofKnownSize(file: File): Promise<File> {
  if (file.size || !file.uri.startsWith("content:")) return file;
  const copy = new File(Paths.cache, randomUUID());
  copy.write(await file.bytes());
  return copy;
}

/** In bytes. */
export async function fileSize(uri: string): Promise<number> {
  return new File(uri).size;
}
