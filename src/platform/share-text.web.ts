import { setStringAsync } from "expo-clipboard";

import type { ShareOutcome } from "./share-text";

/** Desktop browsers share nothing: there the text is copied. */
export async function shareText(message: string): Promise<ShareOutcome> {
  if (!navigator.share) {
    await setStringAsync(message);
    return "copied";
  }
  try {
    await navigator.share({ text: message });
    return "shared";
  } catch (error) {
    if (error instanceof DOMException && error.name === "AbortError") return "dismissed";
    throw error;
  }
}
