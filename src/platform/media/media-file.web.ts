import { setStringAsync } from "expo-clipboard";

import type * as device from "./media-file";

export type { MediaFile } from "./media-file";

async function read(source: string): Promise<Blob> {
  const response = await fetch(source);
  if (!response.ok) throw new Error(`The file could not be loaded (${response.status})`);
  return response.blob();
}

/** Downloads the file. A link to its own address would open it instead if it is on another site. */
export const saveMedia: typeof device.saveMedia = async ({ name, source }) => {
  const link = document.createElement("a");
  link.href = URL.createObjectURL(await read(source));
  link.download = name;
  link.click();
  URL.revokeObjectURL(link.href);
  return true;
};

/** Many desktop browsers can't share files. */
export const shareMedia: typeof device.shareMedia = async ({ name, source }) => {
  const blob = await read(source);
  const files = [new File([blob], name, { type: blob.type })];
  if (!navigator.canShare?.({ files })) {
    await setStringAsync(source);
    return "copied";
  }
  try {
    await navigator.share({ files });
  } catch (failure) {
    if (!(failure instanceof DOMException && failure.name === "AbortError")) throw failure;
  }
  return "shared";
};
