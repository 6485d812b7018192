// Measures what has to stay fast and prints each as a ratio. It never fails because of a slow result.
import { spawnSync } from "node:child_process";

import { chromium } from "playwright-core";

import { measurePhone } from "./bench/phone.mjs";
import { ensureChromium } from "./lib/chromium.mjs";
import "./lib/development-settings.js";
import { serveWeb } from "./lib/serve-web.mjs";

const WORKBENCH = "dist/workbench";

function run(command, env) {
  const { status, stdout, stderr } = spawnSync(command, {
    shell: true,
    encoding: "utf8",
    env: { ...process.env, EXPO_OFFLINE: "1", ...env },
  });
  if (status !== 0) throw new Error(`${command} failed:\n${stdout}${stderr}`);
}

const short = (value) => value.toFixed(value < 10 ? 2 : 0);
const print = (what, ratio, figures) => console.log(`${what.padEnd(82)} ${short(ratio).padStart(6)}   ${figures}`);

/** Runs in the page: whether the message list is there and has faded in. */
function isListShown() {
  let element = document.querySelector(".legend-list-content-container");
  for (; element; element = element.parentElement) {
    if (getComputedStyle(element).opacity < 0.99) return false;
    if (element === document.body) return true;
  }
  return false;
}

async function measureScreens() {
  run(`npx expo export --platform web --output-dir ${WORKBENCH}`, { CI: "1", ROUTER_ROOT: "src/workbench" });
  const site = await serveWeb(WORKBENCH);
  const browser = await chromium.launch({ executablePath: ensureChromium() });
  const page = await browser.newPage({ viewport: { width: 412, height: 915 } });
  const opening = async (messages) => {
    const times = [];
    for (let round = 0; round < 5; round += 1) {
      await page.goto(`${site.url}/playground?messages=${messages}`);
      await page.waitForFunction(isListShown);
      times.push(await page.evaluate(() => performance.now()));
    }
    return times.sort((a, b) => a - b)[2];
  };
  try {
    const ten = await opening(10);
    const thousand = await opening(1000);
    print(
      "Opening a chat of 1,000 messages, against one of 10",
      thousand / ten,
      `${short(thousand)} ms, ${short(ten)} ms`,
    );

    await page.goto(`${site.url}/playground?bench`);
    await page.waitForFunction(() => globalThis.streamBench, undefined, { timeout: 180_000 });
    const { update, longestFrame } = await page.evaluate(() => globalThis.streamBench);
    for (const [kind, how] of [
      ["mixed", "text of all kinds"],
      ["list", "one list"],
      ["table", "one table"],
      ["paragraph", "one paragraph"],
      ["whole", "all of the text read again"],
    ]) {
      const { beginning, end, ratio } = update[kind];
      print(
        `An update after 97,000 characters, against 3,000: ${how}`,
        ratio,
        `${short(end)} ms, ${short(beginning)} ms`,
      );
    }
    print(
      "The longest frame while 100,000 characters arrive, against 50 ms",
      longestFrame / 50,
      `${short(longestFrame)} ms`,
    );
  } finally {
    await browser.close();
    await site.stop();
  }
}

console.log("what is measured".padEnd(82), " ratio   figures");
const { status } = spawnSync("npx", ["jest", "--config", "scripts/bench/jest.config.js"], {
  stdio: ["ignore", "inherit", "ignore"],
});
if (status !== 0)
  console.log("The measurements without a screen failed: npx jest --config scripts/bench/jest.config.js");
await measureScreens();
const phone = await measurePhone();
if (phone) {
  const { defined, run: started, time } = phone.start;
  print(
    "Modules that run until the phone's first screen shows, against all",
    started / defined,
    `${started} of ${defined}, ${short(time)} ms`,
  );
  for (const [what, { longest, total }] of [
    ["240 formulas", phone.formulas],
    ["2,000 lines of code", phone.code],
  ]) {
    print(
      `The phone's longest step while a chat of ${what} opens, against 50 ms`,
      longest / 50,
      `${short(longest)} ms of ${short(total)} ms`,
    );
  }
}
