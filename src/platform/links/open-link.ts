import { openURL } from "expo-linking";
import { openBrowserAsync } from "expo-web-browser";

import { isOpenedTwice } from "../interaction/accidental-taps";
import { safeLink } from "./safe-link";

const warn = (failure: unknown) => console.warn("The link could not be opened", failure);

/** Opens web pages in the in-app browser, mail and phone links in their apps, and no other address. */
export async function openLink(address: string, onFailure: (failure: unknown) => void = warn): Promise<void> {
  const link = safeLink(address);
  if (!link || isOpenedTwice(link.url)) return;
  try {
    await (link.kind === "page" ? openBrowserAsync(link.url) : openURL(link.url));
  } catch (failure) {
    onFailure(failure);
  }
}
