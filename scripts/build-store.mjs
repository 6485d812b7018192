// Builds the bundle that a store takes, with the settings of .env.store and signed with the upload key.
import { spawnSync } from "node:child_process";
import { copyFileSync, existsSync, mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join, resolve, sep } from "node:path";

import expo from "@expo/env";

// Nothing else reads .env.store, so no test or trial reaches the real services.
const files = [".env", ".env.store"].filter((file) => existsSync(file));
const settings = expo.parseEnv(files.map((file) => readFileSync(file, "utf8")).join("\n"));
const env = { ...process.env, ...settings, EXPO_NO_DOTENV: "1", NODE_ENV: "production" };

/** Addresses of the computer that builds, and the made-up names and keys of .env. */
const DEVELOPMENT =
  /^https?:\/\/(localhost|127\.0\.0\.1|10\.0\.2\.2|\[::1\])(?![\w.-])|^demo(-|$)|^test\.|\.test$|\b100000000000\b|\.development\.json$/;
const problems = Object.entries(settings)
  .filter(([name, value]) => /^(APP_ID$|GOOGLE_SERVICES_FILE$|EXPO_PUBLIC_)/.test(name) && DEVELOPMENT.test(value))
  .map(([name, value]) => `${name} is ${value}, which is for development.`);
if (settings.EXPO_PUBLIC_INTERNAL_BUILD)
  problems.push("EXPO_PUBLIC_INTERNAL_BUILD is set, so everybody could choose another server.");

const { UPLOAD_KEY, UPLOAD_KEY_ALIAS, UPLOAD_KEY_PASSWORD } = settings;
const key = resolve(UPLOAD_KEY);
const keytool = ["-list", "-keystore", key, "-alias", UPLOAD_KEY_ALIAS, "-storepass:env", "UPLOAD_KEY_PASSWORD"];
const { status, error, stdout, stderr } = spawnSync("keytool", keytool, { env, encoding: "utf8" });
if (status !== 0) problems.push(`UPLOAD_KEY can't be used: ${error?.message ?? (stdout + stderr).trim()}`);
if (key.startsWith(resolve("android") + sep))
  problems.push("UPLOAD_KEY is in android/, which each build deletes: move the key out of the project.");

if (problems.length > 0) {
  problems.push("Put your own settings into .env.store, with nothing after EXPO_PUBLIC_FIREBASE_AUTH_EMULATOR_URL=.");
  console.error(problems.join("\n"));
  process.exit(1);
}

function run(program, args, cwd) {
  const { status } = spawnSync(program, args, { cwd, env, stdio: "inherit" });
  if (status !== 0) process.exit(status ?? 1);
}
run("npm", ["run", "build:native-project"]);
// Tells scripts/android.mjs that this project is none for development.
writeFileSync("android/for-store", "");
const signing = {
  "store.file": key,
  "store.password": UPLOAD_KEY_PASSWORD,
  "key.alias": UPLOAD_KEY_ALIAS,
  "key.password": UPLOAD_KEY_PASSWORD,
};
const properties = Object.entries(signing).map(([name, value]) => `-Pandroid.injected.signing.${name}=${value}`);
// A daemon of an earlier build may still have the settings of that one.
run("./gradlew", ["bundleRelease", "--no-daemon", "-PforStore", ...properties], "android");

const { version } = JSON.parse(readFileSync("package.json", "utf8"));
const bundle = join("dist", `${settings.APP_ID}-${version}-${settings.APP_BUILD}.aab`);
mkdirSync("dist", { recursive: true });
copyFileSync("android/app/build/outputs/bundle/release/app-release.aab", bundle);
console.log(`\n${bundle} is ready to be uploaded.`);
