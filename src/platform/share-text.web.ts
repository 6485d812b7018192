/*
 * Both ways of passing the text on give a promise, so one handler gets the failures of either.
 */
import { setStringAsync } from "expo-clipboard";

import type * as device from "./share-text";

const warn = (failure: unknown) => console.warn("The text could not be shared", failure);

/** Desktop browsers share nothing: there the text is copied. */
export const shareText: typeof device.shareText = (message, onFailure = warn) => {
  const shared = navigator.share ? navigator.share({ text: message }) : setStringAsync(message);
  shared.catch((failure: unknown) => {
    // Closing the share dialog rejects with an AbortError, which is the user's choice and no
    // failure.
    const isDismissed = failure instanceof DOMException && failure.name === "AbortError";
    if (!isDismissed) onFailure(failure);
  });
};
