import { openLink } from "@/platform/links/open-link";
import { FAVICON_BASE_URL } from "@/platform/settings";
import { analytics } from "@/utils/analytics";
import { parseUrl } from "@/utils/parse-url";

const hostOf = (url: string): string | undefined => parseUrl(url)?.hostname || undefined;

/** The host of an address without "www.". A text that is no address is returned as it is. */
export const getDomain = (url: string): string => hostOf(url)?.replace(/^www\./, "") ?? url;

/** Contains only the host of the address, so that the icon service doesn't learn which page it is. */
export function getFaviconUrl(url: string): string | undefined {
  const host = hostOf(url);
  return (
    host &&
    `${FAVICON_BASE_URL}/faviconV2?client=SOCIAL&type=FAVICON&fallback_opts=TYPE,SIZE,URL&url=http://${host}&size=64`
  );
}

export function openSource(url: string): Promise<void> {
  analytics.track({ name: "open_source_link" });
  return openLink(url);
}
