// Generates the Android project in dist/native and checks what packages and settings have made of it.
import { spawnSync } from "node:child_process";
import { copyFileSync, existsSync, mkdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { join, resolve } from "node:path";

import "./lib/development-settings.js";

const folder = resolve("dist/native");
rmSync(folder, { recursive: true, force: true });
mkdirSync(folder, { recursive: true });
for (const file of ["package.json", "app.config.ts", "react-native.config.js"]) copyFileSync(file, join(folder, file));
for (const linked of ["node_modules", "modules", "assets"]) symlinkSync(resolve(linked), join(folder, linked));

function run(...args) {
  const env = { ...process.env, CI: "1", EXPO_OFFLINE: "1" };
  const { status, stdout, stderr } = spawnSync("npx", args, { cwd: folder, env, encoding: "utf8" });
  if (status === 0) return stdout;
  console.error(stdout + stderr);
  process.exit(1);
}
run("expo", "prebuild", "--platform", "android", "--no-install");
const read = (path) => readFileSync(join(folder, "android", path), "utf8");
const resource = (path) => read(`app/src/main/res/${path}.xml`);

const manifest = read("app/src/main/AndroidManifest.xml");
const [application] = /<application [^>]*>/.exec(manifest);
const [activity] = /<activity [^>]*MainActivity[^>]*>/.exec(manifest);
const properties = read("gradle.properties");
// The packages that Gradle links: React Native's and Expo's. These are the commands that it runs itself.
const linked = run("expo-modules-autolinking", "react-native-config", "--platform", "android", "--json");
const modules = JSON.parse(run("expo-modules-autolinking", "resolve", "--platform", "android", "--json"));

// Gradle merges the packages' own manifests into that of the app.
const manifests = [...`${linked}${JSON.stringify(modules)}`.matchAll(/"sourceDir":"([^"]+)"/g)]
  .map(([, source]) => join(source, "src/main/AndroidManifest.xml"))
  .filter((path) => existsSync(path))
  .map((path) => readFileSync(path, "utf8"));
const isRemoved = (permission) => manifest.includes(`"${permission}" tools:node="remove"`);
const permissions = [manifest, ...manifests]
  .flatMap((text) => [...text.matchAll(/<uses-permission\s+android:name="([^"]+)"/g)].map(([, name]) => name))
  .filter((name, index, names) => names.indexOf(name) === index && !isRemoved(name))
  .map((name) => name.replace(/^.*\./, ""));
// Users see these permissions in the store. A new package must not add another unnoticed.
const EXPECTED = [
  "ACCESS_NETWORK_STATE",
  "CAMERA",
  "INTERNET",
  "READ_EXTERNAL_STORAGE",
  "RECORD_AUDIO",
  "VIBRATE",
  "WAKE_LOCK",
  "WRITE_EXTERNAL_STORAGE",
];

const changes = /configChanges="([^"]*)"/.exec(activity)[1].split("|");
// When one of these changes, Android restarts the activity unless the manifest names it.
const HANDLED_CHANGES = ["fontScale", "locale", "layoutDirection", "uiMode", "orientation", "screenSize", "keyboard"];

// Packages that are only linked when their id is set.
const OPTIONAL_PACKAGES = {
  "react-native-fbsdk-next": process.env.FACEBOOK_APP_ID,
  "@microsoft/react-native-clarity": process.env.EXPO_PUBLIC_CLARITY_PROJECT_ID,
};
const source = (path) => readFileSync(join("node_modules", path), "utf8");
const webClient = source(
  "react-native-webview/android/src/main/java/com/reactnativecommunity/webview/RNCWebChromeClient.java",
);
const bundleTasks = source(
  "@react-native/gradle-plugin/react-native-gradle-plugin/src/main/kotlin/com/facebook/react/TaskConfiguration.kt",
);
const cameraManifest = source("expo-camera/android/src/main/AndroidManifest.xml");
const camera = source("expo-camera/android/src/main/java/expo/modules/camera/ExpoCameraView.kt");
const quickActions = source(
  "expo-quick-actions/android/src/main/java/expo/modules.quickactions/ExpoQuickActionsModule.kt",
);

const isClockDark = (values) => resource(`${values}/scheme`).includes('name="is_light">true');
const styles = resource("values/styles");
const clockStyles = styles.match(/"android:windowLightStatusBar">@bool\/is_light/g) ?? [];

/** Settings that no store build may have, each with a sample. */
const REFUSED = {
  APP_ID: "test.zephal.phone",
  GOOGLE_SERVICES_FILE: "./assets/google-services.development.json",
  EXPO_PUBLIC_TERMS_URL: "http://localhost:8787/terms",
  EXPO_PUBLIC_SUPPORT_EMAIL: "support@zephal.test",
  EXPO_PUBLIC_FIREBASE_API_KEY: "demo",
  EXPO_PUBLIC_FIREBASE_PROJECT_ID: "demo-zephal",
  EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID: "100000000000-development.apps.googleusercontent.com",
  EXPO_PUBLIC_INTERNAL_BUILD: "1",
};
/** What the build for a store says about settings. It gets no key, so it never begins. */
function complaintsAbout(settings) {
  const cwd = resolve("dist/store");
  mkdirSync(cwd, { recursive: true });
  const lines = Object.entries({ ...settings, UPLOAD_KEY: "none.jks", UPLOAD_KEY_ALIAS: "upload" });
  writeFileSync(join(cwd, ".env.store"), lines.map(([name, value]) => `${name}=${value}`).join("\n"));
  return spawnSync(process.execPath, [resolve("scripts/build-store.mjs")], { cwd, encoding: "utf8" }).stderr;
}
const complaints = complaintsAbout(REFUSED).split("\n");

const problems = [
  ...permissions.filter((name) => !EXPECTED.includes(name)).map((name) => `asks for the permission ${name}`),
  ...HANDLED_CHANGES.filter((name) => !changes.includes(name)).map(
    (name) => `starts its screen anew with another ${name}`,
  ),
  ...Object.keys(OPTIONAL_PACKAGES)
    .filter((name) => !OPTIONAL_PACKAGES[name] && linked.includes(`"${name}"`))
    .map((name) => `holds ${name}, for which this build has no id`),
];
const check = (isGood, problem) => isGood || problems.push(problem);

check(read("app/build.gradle").includes(`applicationId '${process.env.APP_ID}'`), "has another id than APP_ID");
check(/android:scheme="[^"]+"/.test(manifest), "opens no links");
check(
  ["camera", "microphone"].every((name) => manifest.includes(`"android.hardware.${name}" android:required="false"`)),
  "is hidden from devices without a camera or a microphone",
);
check(
  application.includes('allowBackup="false"') &&
    application.includes('dataExtractionRules="@xml/data_extraction_rules"') &&
    resource("xml/data_extraction_rules").includes("<device-transfer><exclude"),
  "lets Android copy its data elsewhere",
);
check(application.includes('supportsRtl="false"'), "is mirrored under some languages, which its views aren't made for");
check(/^android.minSdkVersion=(2[89]|[3-9]\d)$/m.test(properties), "runs on an Android that draws no shadows");
check(
  clockStyles.length === 2 && isClockDark("values") && !isClockDark("values-night"),
  "shows a clock on its splash screen that can't be read",
);
check(!changes.includes("density"), "cuts texts on a display of another density");
check(
  styles.includes('"colorAccent">@color/foreground') &&
    styles.includes('"android:textColorHighlight">@color/selection'),
  "has teal buttons in its dialogs",
);
check(
  styles.includes('"android:enforceNavigationBarContrast" tools:targetApi="29">false'),
  "has a band behind the system's buttons",
);
check(!activity.includes("supportsPictureInPicture"), "offers a small window that nothing opens");
check(/jvmargs=.*MaxMetaspaceSize=[1-9]g/.test(properties), "needs more memory than its build has");
check(
  read("build.gradle").includes("-Xskip-metadata-version-check"),
  "can't be built with libraries of a newer Kotlin",
);
check(read("app/build.gradle").includes('hasProperty("forStore")'), "goes to a store with whatever settings");
check(
  Object.keys(REFUSED).every((name) => complaints.some((line) => line.startsWith(`${name} is `))),
  "goes to a store with settings of development",
);
check(
  complaintsAbout({ EXPO_PUBLIC_VEXOR_BASE_URL: "https://zephal.example" }).startsWith("UPLOAD_KEY "),
  "goes to a store without a key, or never, whatever its settings",
);
// The task that app/build.gradle has run anew each time, by the name that React Native gives it.
check(
  bundleTasks.includes('"createBundle${targetName}JsAndAssets"') &&
    read("app/build.gradle").includes('"createBundleReleaseJsAndAssets"'),
  "may be shipped with the settings of an earlier build",
);
check(linked.includes('"expo"'), "names no packages of React Native");
check(
  modules.modules.some(({ packageName }) => packageName === "expo-navigation-bar"),
  "can't colour the navigation bar",
);
check(
  modules.modules.some(({ packageName }) => packageName === "launch-scheme"),
  "starts in white for people who have chosen the dark appearance",
);
// The prebuilt camera always includes the scanner, so it has to be built from source.
check(
  properties.includes("expo.camera.barcode-scanner-enabled=false") &&
    modules.configuration?.buildFromSource?.includes("expo-camera"),
  "ships a barcode scanner",
);
// The next four depend on patches/, which an update of the packages may undo.
check(!cameraManifest.includes("mlkit"), "has phones download what a barcode scanner needs");
check(camera.includes("ImplementationMode.COMPATIBLE"), "shows a camera with square corners");
check(!quickActions.includes("as Bundle"), "is ended by another app's unreadable quick action");
check(
  /onPermissionRequest\([^)]*\) \{\s*request\.deny\(\);\s*\}/.test(webClient),
  "lets web pages use the camera and the microphone",
);

for (const problem of problems) console.error(`The Android project ${problem}.`);
process.exitCode = problems.length > 0 ? 1 : 0;
