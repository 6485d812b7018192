import { setStringAsync } from "expo-clipboard";

import type * as device from "./media-file";

export type { MediaFile } from "./media-file";

async function read(source: string): Promise<Blob> {
  const answer = await fetch(source);
  if (!answer.ok) throw new Error(`The file was answered with ${answer.status}`);
  return answer.blob();
}

/** Downloads it. A link to another site would only open it there. */
export const saveMedia: typeof device.saveMedia = async ({ name, source }) => {
  const link = document.createElement("a");
  link.href = URL.createObjectURL(await read(source));
  link.download = name;
  link.click();
  URL.revokeObjectURL(link.href);
  return true;
};

/** Desktop browsers share no files: there the address is copied. */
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
