// Refuses a build for a store with the settings or the key of development, or with another build number than it says.
// Its arguments are the properties of the signing key that Gradle lacks.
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
if (process.env.EXPO_PUBLIC_INTERNAL_BUILD)
  problems.push("EXPO_PUBLIC_INTERNAL_BUILD is set, so everybody could choose another server.");

const build = process.env.APP_BUILD;
const [, nativeBuild] = /versionCode (\d+)/.exec(readFileSync("android/app/build.gradle", "utf8"));
if (build !== nativeBuild)
  problems.push(`APP_BUILD is ${build}, but the Android project was made with ${nativeBuild}.`);

if (problems.length > 0) {
  problems.push(
    "Set your own in .env.local, and leave EXPO_PUBLIC_FIREBASE_AUTH_EMULATOR_URL and EXPO_PUBLIC_INTERNAL_BUILD empty.",
    "Then run `npm run build:native-project`.",
  );
}
const missing = process.argv.slice(2);
if (missing.length > 0) problems.push(`The signing key is that of development: Gradle lacks ${missing.join(", ")}.`);

if (problems.length > 0) {
  console.error(problems.join("\n"));
  process.exitCode = 1;
}
