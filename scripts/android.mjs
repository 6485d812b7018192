// Builds the app and runs it on the connected device or emulator, which reaches the server as its own localhost.
import { spawnSync } from "node:child_process";

const adb = (...args) => spawnSync("adb", args, { encoding: "utf8" });

if (adb("version").error) {
  console.error("There is no `adb` on PATH: install the Android SDK and set ANDROID_HOME (see README).");
  process.exit(1);
}
for (const port of [8081, 8787, 8788]) {
  const { status, stderr } = adb("reverse", `tcp:${port}`, `tcp:${port}`);
  if (status !== 0) {
    console.error(`No device or emulator is connected: ${stderr.trim()}`);
    process.exit(1);
  }
}
process.exit(spawnSync("npx", ["expo", "run:android", ...process.argv.slice(2)], { stdio: "inherit" }).status ?? 1);
