import { execFileSync } from "node:child_process";
import { existsSync, globSync } from "node:fs";
import { join, resolve } from "node:path";
import { pathToFileURL } from "node:url";

const PHONE = resolve("../shared/phone");
const BUNDLE = "dist/bench-android";

/**
 * What the first screen costs in the phone's own engine: the modules that run for it, and the time from the bundle's
 * first line. Nothing where no played phone stands beside the project.
 */
export async function measurePhoneStart() {
  if (!existsSync(join(PHONE, "phone.mjs"))) return undefined;
  execFileSync("npx", ["expo", "export", "--platform", "android", "--output-dir", BUNDLE], { stdio: "ignore" });
  const { openPhone } = await import(pathToFileURL(join(PHONE, "phone.mjs")).href);
  const phone = await openPhone({
    project: process.cwd(),
    bundle: resolve("scripts/bench/count-modules.js"),
    more: [resolve(globSync(`${BUNDLE}/_expo/static/js/android/*.hbc`)[0])],
    engine: join(PHONE, "engine"),
  });
  try {
    phone.act("run");
    const end = Date.now() + 30_000;
    while (!(await phone.look()).includes("Log in"))
      if (Date.now() > end) throw new Error("The first screen never came");
    phone.act("evaluate", { code: "({ ...countedModules, time: phoneLink.now() - countedModules.startedAt })" });
    return JSON.parse((await phone.until(({ kind }) => kind === "value")).text);
  } finally {
    phone.close();
  }
}
