import { execFileSync } from "node:child_process";
import { globSync } from "node:fs";

import { PHONE_ENGINE, startPhone } from "../../e2e/phone/phone.ts";

const BUNDLE = "dist/bench-android";

/**
 * Counts the modules that run until the first screen shows, and the time from the start of the bundle. Returns
 * undefined without the setting PHONE_ENGINE.
 */
export async function measurePhoneStart() {
  if (!PHONE_ENGINE) return undefined;
  execFileSync("npx", ["expo", "export", "--platform", "android", "--output-dir", BUNDLE], { stdio: "ignore" });
  const [bundle] = globSync(`${BUNDLE}/_expo/static/js/android/*.hbc`);
  const phone = startPhone({ first: "scripts/bench/count-modules.js", bundle });
  try {
    await phone.see("Log in");
    const code = "({ ...countedModules, time: phoneLink.now() - countedModules.startedAt })";
    return JSON.parse(await phone.evaluate(code));
  } finally {
    await phone.end();
  }
}
