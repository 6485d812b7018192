import { File, UploadType } from "expo-file-system";

export type FileUpload = {
  /** The local file. */
  uri: string;
  mimeType: string;
  /** Takes the file as the raw body of a PUT. */
  url: string;
  onProgress: (sent: number, total: number) => void;
};

/** The HTTP status of the answer. The file is read from storage while it is sent. */
export async function uploadFile({ uri, mimeType, url, onProgress }: FileUpload): Promise<number> {
  const { status } = await new File(uri).upload(url, {
    httpMethod: "PUT",
    uploadType: UploadType.BINARY_CONTENT,
    headers: { "Content-Type": mimeType },
    mimeType,
    onProgress: ({ bytesSent, totalBytes }) => onProgress(bytesSent, totalBytes),
  });
  return status;
}

/** In bytes. */
export async function fileSize(uri: string): Promise<number> {
  return new File(uri).size;
}
