import type * as device from "./announce";

const VISUALLY_HIDDEN = "position: absolute; width: 1px; height: 1px; overflow: hidden; clip-path: inset(50%);";

/** Screen readers only announce changes of a region that they know, so it is on the page from the start. */
const region = document.createElement("div");
region.role = "status";
region.style.cssText = VISUALLY_HIDDEN;
document.body.append(region);

export const announce: typeof device.announce = (text) => {
  // An open dialog makes the rest of the page inert, and a region there isn't read.
  const parent = [...document.querySelectorAll("dialog[open]")].at(-1) ?? document.body;
  if (region.parentElement !== parent) parent.append(region);
  // Emptied first, because the same text again would be no change.
  region.textContent = "";
  setTimeout(() => {
    region.textContent = text;
  }, 100);
};
