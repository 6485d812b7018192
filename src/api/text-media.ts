import { MEDIA_HOSTS, ZEPHAL_WEB_BASE_URL } from "@/platform/settings";

import { getVexorBaseUrl } from "./addresses";

/** A picture or video that a text names. */
export type TextMedia = {
  /** Spelled so that every loader finds the same host in it. */
  url: string;
  host: string;
  /** It lies with the server. */
  isOwn: boolean;
};

function parse(address: string): URL | undefined {
  try {
    return new URL(address);
  } catch {
    return undefined;
  }
}

function isOwnHost({ protocol, hostname }: URL): boolean {
  const server = [getVexorBaseUrl(), ZEPHAL_WEB_BASE_URL].flatMap((address) => parse(address) ?? []);
  // Whoever listens on the way could read what an unencrypted address says.
  if (protocol !== "https:" && !server.some((own) => own.protocol === protocol)) return false;
  return [...server.map((own) => own.hostname), ...MEDIA_HOSTS].includes(hostname);
}

/**
 * Where the picture or video of a text lies. A web page can make a model write what it knows into an address, which then
 * reaches a stranger as soon as it is asked for. So only what lies with the server may load by itself.
 */
export function readTextMedia(address: string): TextMedia | undefined {
  const parsed = parse(address.trim());
  if (!parsed?.host || !/^https?:$/.test(parsed.protocol)) return undefined;
  const { protocol, host, pathname, search } = parsed;
  return { url: `${protocol}//${host}${pathname}${search}`, host, isOwn: isOwnHost(parsed) };
}
