import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";

import type { ExpoConfig } from "expo/config";
import { AndroidConfig, withAndroidManifest, withDangerousMod } from "expo/config-plugins";

const { version } = require("./package.json") as { version: string };

const env = process.env;
const build = Number(env.APP_BUILD ?? 1);
// Settings that the code reads go into the bundle by these names.
env.EXPO_PUBLIC_APP_VERSION ??= version;
env.EXPO_PUBLIC_APP_BUILD ??= String(build);
env.EXPO_PUBLIC_FACEBOOK_APP_ID ??= env.FACEBOOK_APP_ID ?? "";

const face = (fontFamily: string, path: string, weight = 400) => ({
  fontFamily,
  fontDefinitions: [{ path, weight }],
});

const facebook: NonNullable<ExpoConfig["plugins"]> = env.FACEBOOK_APP_ID
  ? [
      [
        "react-native-fbsdk-next",
        {
          appID: env.FACEBOOK_APP_ID,
          clientToken: env.FACEBOOK_CLIENT_TOKEN,
          displayName: env.APP_NAME ?? "Zephal",
          scheme: `fb${env.FACEBOOK_APP_ID}`,
          advertiserIDCollectionEnabled: false,
          autoLogAppEventsEnabled: false,
          isAutoInitEnabled: false,
        },
      ],
    ]
  : [];

/** From Android 12 on, a new phone takes over what `allowBackup` forbids, unless it is excluded one by one. */
function withoutTransfer(config: ExpoConfig): ExpoConfig {
  const places = ["root", "file", "database", "sharedpref", "external"];
  const excluded = places.map((domain) => `<exclude domain="${domain}" path="." />`).join("");
  const rules = ["cloud-backup", "device-transfer"].map((way) => `<${way}>${excluded}</${way}>`).join("");
  const withRules = withAndroidManifest(config, (android) => {
    const { $: attributes } = AndroidConfig.Manifest.getMainApplicationOrThrow(android.modResults);
    attributes["android:dataExtractionRules"] = "@xml/data_extraction_rules";
    return android;
  });
  return withDangerousMod(withRules, [
    "android",
    (android) => {
      const folder = join(android.modRequest.platformProjectRoot, "app/src/main/res/xml");
      mkdirSync(folder, { recursive: true });
      writeFileSync(
        join(folder, "data_extraction_rules.xml"),
        `<data-extraction-rules>${rules}</data-extraction-rules>`,
      );
      return android;
    },
  ]);
}

const config: ExpoConfig = {
  name: env.APP_NAME ?? "Zephal",
  slug: "zephal",
  version,
  orientation: "default",
  icon: "./assets/images/icon.png",
  scheme: env.APP_SCHEME ?? "zephal",
  userInterfaceStyle: "automatic",
  platforms: ["android", "web"],
  android: {
    package: env.APP_ID ?? "test.zephal.phone",
    versionCode: build,
    // Sign-in tokens and chats have no place in a copy elsewhere.
    allowBackup: false,
    googleServicesFile: env.GOOGLE_SERVICES_FILE ?? "./assets/google-services.development.json",
    adaptiveIcon: {
      backgroundColor: "#FFFFFF",
      foregroundImage: "./assets/images/icon-foreground.png",
      monochromeImage: "./assets/images/icon-foreground.png",
    },
    predictiveBackGestureEnabled: false,
    blockedPermissions: [
      "android.permission.SYSTEM_ALERT_WINDOW",
      "android.permission.READ_MEDIA_AUDIO",
      "android.permission.READ_MEDIA_VIDEO",
      "android.permission.READ_MEDIA_IMAGES",
      "android.permission.READ_MEDIA_VISUAL_USER_SELECTED",
      "com.google.android.gms.permission.AD_ID",
    ],
  },
  web: { bundler: "metro", output: "single", favicon: "./assets/images/favicon.png" },
  plugins: [
    // Measurements have an app of their own.
    ["expo-router", { root: env.ROUTER_ROOT ?? "src/app", sitemap: false }],
    [
      "expo-splash-screen",
      {
        image: "./assets/images/splash.png",
        imageWidth: 150,
        backgroundColor: "#FFFFFF",
        dark: { image: "./assets/images/splash.png", backgroundColor: "#000000" },
      },
    ],
    [
      "expo-font",
      {
        android: {
          fonts: [
            face("GoogleSans-Regular", "assets/fonts/GoogleSans-Regular.ttf"),
            face("GoogleSans-Medium", "assets/fonts/GoogleSans-Medium.ttf", 500),
            face("GoogleSans-SemiBold", "assets/fonts/GoogleSans-SemiBold.ttf", 600),
            face("GoogleSans-Bold", "assets/fonts/GoogleSans-Bold.ttf", 700),
            face(
              "GoogleSansCode-Regular",
              "node_modules/@expo-google-fonts/google-sans-code/400Regular/GoogleSansCode_400Regular.ttf",
            ),
          ],
        },
      },
    ],
    [
      "expo-build-properties",
      { android: { minSdkVersion: 26, usesCleartextTraffic: env.EXPO_PUBLIC_VEXOR_BASE_URL?.startsWith("http://") } },
    ],
    ["expo-speech-recognition", { androidSpeechServicePackages: ["com.google.android.googlequicksearchbox"] }],
    ["expo-camera", { recordAudioAndroid: false, barcodeScannerEnabled: false }],
    ["expo-video", { supportsPictureInPicture: true }],
    // Pictures are only added to the phone's photos, never read.
    ["expo-media-library", { granularPermissions: [] }],
    "@react-native-firebase/app",
    "@react-native-firebase/crashlytics",
    "@react-native-firebase/perf",
    "@react-native-google-signin/google-signin",
    ...facebook,
    [
      "expo-quick-actions",
      {
        androidIcons: { help: { foregroundImage: "./assets/images/icon-foreground.png", backgroundColor: "#FFFFFF" } },
      },
    ],
  ],
  experiments: { typedRoutes: true, reactCompiler: true },
};

export default withoutTransfer(config);
