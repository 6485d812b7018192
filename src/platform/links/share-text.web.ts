import { setStringAsync } from "expo-clipboard";

import type * as device from "./share-text";

/** Many desktop browsers have no share sheet. */
export const shareText: typeof device.shareText = async (message) => {
  if (!navigator.share) {
    await setStringAsync(message);
    return "copied";
  }
  try {
    await navigator.share({ text: message });
  } catch (failure) {
    if (!(failure instanceof DOMException && failure.name === "AbortError")) throw failure;
  }
  return "shared";
};
