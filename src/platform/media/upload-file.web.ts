import type * as device from "./upload-file";

/** Pickers give the address of a file that the browser holds, blob: or data:. */
const readFile = async (uri: string) => (await fetch(uri)).blob();

export const uploadFile: typeof device.uploadFile = async ({ uri, mimeType, url, onProgress, checkSize }) => {
  const file = await readFile(uri);
  checkSize?.(file.size);
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest(); // fetch tells no progress
    request.open("PUT", url);
    request.setRequestHeader("Content-Type", mimeType);
    request.upload.onprogress = ({ loaded, total }) => onProgress(loaded, total);
    request.onload = () => resolve(request.status);
    request.onerror = () => reject(new Error("Network request failed"));
    request.send(file);
  });
};

/** A page that was loaded anew knows none of the files from before. */
export const fileExists: typeof device.fileExists = (uri) =>
  readFile(uri).then(
    () => true,
    () => false,
  );

export const fileSize: typeof device.fileSize = async (uri) => (await readFile(uri)).size;
