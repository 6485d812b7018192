import { isOpenedTwice } from "../interaction/accidental-taps";
import type * as device from "./open-link";
import { safeLink } from "./safe-link";

export const openLink: typeof device.openLink = async (address) => {
  const link = safeLink(address);
  if (!link || isOpenedTwice(link.url)) return;
  if (link.kind === "page") window.open(link.url, "_blank", "noopener,noreferrer");
  else window.location.assign(link.url);
};
