/*
 * Opens a page link in a new tab that gets no reference to this one, and an app link from the
 * current tab; with any other result of `safeLink` nothing happens.
 */
import { safeLink } from "./safe-link";

export async function openLink(address: string): Promise<void> {
  const link = safeLink(address);
  if (link?.kind === "page") window.open(link.url, "_blank", "noopener,noreferrer");
  if (link?.kind === "app") window.location.assign(link.url);
}
