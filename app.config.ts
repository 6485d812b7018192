import { mkdirSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";

import type { ExpoConfig } from "expo/config";
import { AndroidConfig, withAndroidManifest, withAndroidStyles, withDangerousMod } from "expo/config-plugins";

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

const { Manifest, Styles } = AndroidConfig;

/** Settings that change under an open app. Android would start its screen anew, and people would lose their place. */
const FOLLOWED = ["fontScale", "fontWeightAdjustment", "density", "locale", "layoutDirection", "navigation"];

/** From Android 12 on, a new phone takes over what `allowBackup` forbids, unless it is excluded one by one. */
const excluded = ["root", "file", "database", "sharedpref", "external"]
  .map((domain) => `<exclude domain="${domain}" path="." />`)
  .join("");

const RESOURCES = {
  "xml/data_extraction_rules.xml": `<data-extraction-rules><cloud-backup>${excluded}</cloud-backup><device-transfer>${excluded}</device-transfer></data-extraction-rules>`,
  "values/bools.xml": '<resources><bool name="is_light">true</bool></resources>',
  "values-night/bools.xml": '<resources><bool name="is_light">false</bool></resources>',
};

/** What the Android project holds beyond the settings that Expo has a name for. */
function withAndroidProject(config: ExpoConfig): ExpoConfig {
  const withManifest = withAndroidManifest(config, (android) => {
    const application = Manifest.getMainApplicationOrThrow(android.modResults).$;
    application["android:dataExtractionRules"] = "@xml/data_extraction_rules";
    // Drawer and menus stand left and right, and no language of the interface begins at the right.
    application["android:supportsRtl"] = "false";
    application["tools:replace"] = "android:supportsRtl";
    const activity = Manifest.getMainActivityOrThrow(android.modResults).$;
    const changes = activity["android:configChanges"]?.split("|") ?? [];
    activity["android:configChanges"] = [...new Set([...changes, ...FOLLOWED])].join("|");
    return android;
  });
  // Until the app itself colours the clock, it stands on the splash screen.
  const withStyles = withAndroidStyles(withManifest, (android) => {
    for (const name of ["AppTheme", "Theme.App.SplashScreen"]) {
      const { $ } = android.modResults.resources.style?.find((style) => style.$.name === name) ?? {};
      if (!$) throw new Error(`The Android project has no style ${name}`);
      const value = { add: true, parent: $, name: "android:windowLightStatusBar", value: "@bool/is_light" };
      android.modResults = Styles.assignStylesValue(android.modResults, value);
    }
    return android;
  });
  return withDangerousMod(withStyles, [
    "android",
    (android) => {
      for (const [name, content] of Object.entries(RESOURCES)) {
        const file = join(android.modRequest.platformProjectRoot, "app/src/main/res", name);
        mkdirSync(dirname(file), { recursive: true });
        writeFileSync(file, content);
      }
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
      {
        android: {
          // Android draws no shadows before, and the composer would have no edge.
          minSdkVersion: 28,
          usesCleartextTraffic: env.EXPO_PUBLIC_VEXOR_BASE_URL?.startsWith("http://"),
        },
      },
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

export default withAndroidProject(config);
