// Builds the app and runs it on the connected device or emulator, which reaches the server as its own localhost.
import { spawnSync } from "node:child_process";
import { existsSync, rmSync } from "node:fs";

import expo from "@expo/env";

const adb = (...args) => spawnSync("adb", args, { encoding: "utf8" });

if (adb("version").error) {
  console.error("There is no `adb` on PATH: install the Android SDK and set ANDROID_HOME (see README).");
  process.exit(1);
}
const { env: settings } = expo.parseProjectEnv(process.cwd(), { silent: true });
const addresses = Object.entries({ ...settings, ...process.env }).join("\n");
const ports = [...addresses.matchAll(/^EXPO_PUBLIC_\w+,http:\/\/localhost:(\d+)/gm)].map(([, port]) => port);
for (const port of new Set(["8081", ...ports])) {
  const { status, stderr } = adb("reverse", `tcp:${port}`, `tcp:${port}`);
  if (status !== 0) {
    console.error(`No device or emulator is connected: ${stderr.trim()}`);
    process.exit(1);
  }
}
// It has the id, the services and the rules of the app in the store. Expo makes the missing project anew.
if (existsSync("android/for-store")) rmSync("android", { recursive: true });
process.exit(spawnSync("npx", ["expo", "run:android", ...process.argv.slice(2)], { stdio: "inherit" }).status ?? 1);
