import { MEDIA_HOSTS, ZEPHAL_WEB_BASE_URL } from "@/platform/settings";
import { parseUrl } from "@/utils/parse-url";

import { getVexorBaseUrl } from "./server-url";

/** An image or video in the text of an answer. */
export type TextMedia = {
  /** Normalised. Native loaders read some unusual addresses differently, and would load from another host. */
  url: string;
  host: string;
  /** It comes from the server or a host in the settings, so it may load without a tap. */
  isTrusted: boolean;
};

function isTrustedHost({ protocol, hostname }: URL): boolean {
  const servers = [getVexorBaseUrl(), ZEPHAL_WEB_BASE_URL].flatMap((address) => parseUrl(address) ?? []);
  // Others on the network could read an unencrypted address. Only a server for development has one.
  if (protocol !== "https:" && !servers.some((server) => server.protocol === protocol)) return false;
  return [...servers.map((server) => server.hostname), ...MEDIA_HOSTS].includes(hostname);
}

/**
 * Reads the address of an image or video. A web page that a model has read can make it write private data from the chat
 * into such an address, and loading it would send them to a stranger. So only trusted hosts load without a tap.
 */
export function readTextMedia(address: string): TextMedia | undefined {
  const parsed = parseUrl(address.trim());
  if (!parsed?.host || !/^https?:$/.test(parsed.protocol)) return undefined;
  const { protocol, host, pathname, search } = parsed;
  return { url: `${protocol}//${host}${pathname}${search}`, host, isTrusted: isTrustedHost(parsed) };
}
