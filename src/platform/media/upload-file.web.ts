import type * as device from "./upload-file";

/** In a browser, pickers return blob: and data: addresses. */
const readFile = async (uri: string) => (await fetch(uri)).blob();

export const uploadFile: typeof device.uploadFile = async ({ uri, mimeType, url, onProgress, checkSize }) => {
  const file = await readFile(uri);
  checkSize?.(file.size);
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest(); // fetch reports no progress
    request.open("PUT", url);
    request.setRequestHeader("Content-Type", mimeType);
    request.upload.onprogress = ({ loaded, total }) => onProgress(loaded, total);
    request.onload = () => resolve(request.status);
    request.onerror = () => reject(new Error("Network request failed"));
    request.send(file);
  });
};

/** A blob: address from before the page was reloaded can't be read any more. */
export const fileExists: typeof device.fileExists = (uri) =>
  readFile(uri).then(
    () => true,
    () => false,
  );

export const fileSize: typeof device.fileSize = async (uri) => (await readFile(uri)).size;
