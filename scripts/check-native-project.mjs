// Generates the Android project beside the sources and checks what only it shows.
import { spawnSync } from "node:child_process";
import { copyFileSync, mkdirSync, readFileSync, rmSync, symlinkSync } from "node:fs";
import { join, resolve } from "node:path";

const folder = resolve("dist/native");
rmSync(folder, { recursive: true, force: true });
mkdirSync(folder, { recursive: true });
for (const file of ["package.json", "app.config.ts", "react-native.config.js", ".env"])
  copyFileSync(file, join(folder, file));
for (const linked of ["node_modules", "assets"]) symlinkSync(resolve(linked), join(folder, linked));

const made = spawnSync("npx", ["expo", "prebuild", "--platform", "android", "--no-install"], {
  cwd: folder,
  env: { ...process.env, CI: "1", EXPO_OFFLINE: "1" },
  encoding: "utf8",
});
if (made.status !== 0) {
  console.error(made.stdout + made.stderr);
  process.exit(1);
}

const read = (path) => readFileSync(join(folder, "android", path), "utf8");
const manifest = read("app/src/main/AndroidManifest.xml");
const [, rulesName] = /android:dataExtractionRules="@([^"]+)"/.exec(manifest) ?? [];
const rules = rulesName ? read(`app/src/main/res/${rulesName}.xml`) : "";
const asked = [...manifest.matchAll(/<uses-permission android:name="([^"]+)"(?![^>]*tools:node="remove")/g)].map(
  ([, name]) => name.replace(/^.*\./, ""),
);
// Each permission here is one that people are shown: a new package must not add another unseen.
const EXPECTED = ["CAMERA", "INTERNET", "READ_EXTERNAL_STORAGE", "RECORD_AUDIO", "VIBRATE", "WRITE_EXTERNAL_STORAGE"];

// What Gradle builds in, asked for in its own way.
const linked = spawnSync(
  "npx",
  ["expo-modules-autolinking", "react-native-config", "--platform", "android", "--json"],
  {
    cwd: folder,
    encoding: "utf8",
  },
).stdout;
const SERVICES = {
  "react-native-fbsdk-next": process.env.FACEBOOK_APP_ID,
  "@microsoft/react-native-clarity": process.env.EXPO_PUBLIC_CLARITY_PROJECT_ID,
};
const webClient = readFileSync(
  "node_modules/react-native-webview/android/src/main/java/com/reactnativecommunity/webview/RNCWebChromeClient.java",
  "utf8",
);

const unused = Object.keys(SERVICES).filter((name) => !SERVICES[name] && linked.includes(`"${name}"`));

const problems = [
  ...asked.filter((name) => !EXPECTED.includes(name)).map((name) => `asks for the permission ${name}`),
  ...(process.env.APP_ID && !read("app/build.gradle").includes(`applicationId '${process.env.APP_ID}'`)
    ? ["has another application id than APP_ID"]
    : []),
  ...(manifest.includes('android:allowBackup="false"') && rules.includes("<device-transfer><exclude")
    ? []
    : ["lets Android copy its data elsewhere"]),
  ...(linked.includes('"expo"') ? [] : ["names no native packages"]),
  ...unused.map((name) => `holds ${name}, for which this build has no id`),
  // The package would hand on what the app itself may use; patches/ changes that.
  ...(/onPermissionRequest\([^)]*\) \{\s*request\.deny\(\);\s*\}/.test(webClient)
    ? []
    : ["lets web pages use the camera and the microphone"]),
  ...(/android:scheme="[^"]+"/.test(manifest) ? [] : ["opens no links"]),
];
for (const problem of problems) console.error(`The Android project ${problem}.`);
process.exitCode = problems.length > 0 ? 1 : 0;
