// Refuses a build for a store whose settings are still those of development.
import { readFileSync } from "node:fs";

import env from "@expo/env";

// Metro has the same default. It decides which .env files are read.
process.env.NODE_ENV ??= "production";
env.load(process.cwd(), { silent: true });

/** Addresses of the computer that builds, and the made-up names and keys of .env and google-services.development.json. */
const DEVELOPMENT =
  /^https?:\/\/(localhost|127\.0\.0\.1|10\.0\.2\.2|\[::1\])(?![\w.-])|^demo(-|$)|^test\.|\.test$|\b100000000000\b/;
const problems = Object.entries(process.env)
  .filter(([name, value]) => /^(APP_ID$|EXPO_PUBLIC_)/.test(name) && DEVELOPMENT.test(value))
  .map(([name, value]) => `${name} is ${value}, which is for development.`);
if (DEVELOPMENT.test(readFileSync("android/app/google-services.json", "utf8")))
  problems.push("google-services.json is that of development: GOOGLE_SERVICES_FILE was not set.");

if (problems.length > 0) {
  console.error(problems.join("\n"));
  console.error("Set your own in .env.local, and leave EXPO_PUBLIC_FIREBASE_AUTH_EMULATOR_URL empty.");
  console.error("Then run `npm run build:native-project`.");
  process.exitCode = 1;
}
