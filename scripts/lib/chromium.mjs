// Finds the browser that the journeys and measurements run in.
import { spawnSync } from "node:child_process";
import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";

const NAMES = ["chromium", "chromium-browser", "google-chrome-stable", "google-chrome", "chrome"];

function onPath() {
  for (const name of NAMES) {
    for (const folder of (process.env.PATH ?? "").split(delimiter)) {
      const file = join(folder, name);
      try {
        accessSync(file, constants.X_OK);
        return file;
      } catch {
        // Not here.
      }
    }
  }
  return null;
}

/** The browser of the setting CHROMIUM, else one on PATH, else null. */
export const findChromium = () => process.env.CHROMIUM || onPath();

/** Like findChromium, but installs one with the system's package manager where there is none. */
export function ensureChromium() {
  const found = findChromium();
  if (found) return found;
  console.log("There is no Chromium on PATH or in the setting CHROMIUM: installing the system's own.");
  const asRoot = process.getuid?.() === 0 ? [] : ["sudo", "-n"];
  const run = (command, ...args) => spawnSync(command, args, { stdio: ["ignore", "ignore", "inherit"] }).status === 0;
  const installed =
    process.platform === "darwin"
      ? run("brew", "install", "--cask", "chromium")
      : (run(...asRoot, "apt-get", "update", "-qq") &&
          run(...asRoot, "apt-get", "install", "-y", "-qq", "--no-install-recommends", "chromium")) ||
        run(...asRoot, "dnf", "install", "-y", "-q", "chromium");
  const browser = installed && findChromium();
  if (!browser) throw new Error("Chromium could not be installed: install it, or name one in the setting CHROMIUM.");
  return browser;
}
