import type * as device from "./announce";

const VISUALLY_HIDDEN = "position: absolute; width: 1px; height: 1px; overflow: hidden; clip-path: inset(50%);";

/** Time for screen readers to notice that the region has moved. */
const MOVE_MS = 100;
/** By then a text is announced. */
const REMOVE_MS = 5000;

/** Screen readers only announce changes of a region that they know, so it is on the page from the start. */
const region = document.createElement("div");
region.role = "status";
region.ariaAtomic = "false";
region.style.cssText = VISUALLY_HIDDEN;
document.body.append(region);

export const announce: typeof device.announce = (text) => {
  // An open dialog makes the rest of the page inert, and a region there isn't read.
  const parent = [...document.querySelectorAll("dialog[open]")].at(-1) ?? document.body;
  if (region.parentElement !== parent) parent.append(region);
  // A line of its own: otherwise a text that follows at once would replace it before it is read.
  const line = document.createElement("div");
  line.textContent = text;
  setTimeout(() => region.append(line), MOVE_MS);
  setTimeout(() => line.remove(), REMOVE_MS);
};
