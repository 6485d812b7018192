import type * as device from "./announce";

const UNSEEN = "position: absolute; width: 1px; height: 1px; overflow: hidden; clip-path: inset(50%);";

/** Readers don't hear of a region that comes together with its text, so it stands from the start. */
const region = document.createElement("div");
region.role = "status";
region.style.cssText = UNSEEN;
document.body.append(region);

export const announce: typeof device.announce = (text) => {
  // What lies beneath an open dialog isn't heard.
  const home = [...document.querySelectorAll("dialog[open]")].at(-1) ?? document.body;
  if (region.parentElement !== home) home.append(region);
  // Otherwise the same text twice would be no change.
  region.textContent = "";
  setTimeout(() => {
    region.textContent = text;
  }, 100);
};
