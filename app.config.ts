import { mkdirSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";

import type { ExpoConfig } from "expo/config";
import {
  AndroidConfig,
  withAndroidManifest,
  withAndroidStyles,
  withAppBuildGradle,
  withDangerousMod,
  withGradleProperties,
  withProjectBuildGradle,
} from "expo/config-plugins";

const { version } = require("./package.json") as { version: string };

const env = process.env;
const build = Number(env.APP_BUILD);
if (/\D/.test(env.APP_BUILD ?? "")) throw new Error(`APP_BUILD must be a whole number, not "${env.APP_BUILD}".`);
// Only settings with such a name go into the bundle.
env.EXPO_PUBLIC_APP_VERSION = version;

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

/**
 * Settings that change under an open app. Android would start its screen anew, and people would lose their place. The
 * display's density isn't among them: with another the app begins anew (see src/platform/device/display-density.ts).
 */
const FOLLOWED = ["fontScale", "fontWeightAdjustment", "locale", "layoutDirection", "navigation"];

/** From Android 12 on, a new phone takes over what `allowBackup` forbids, unless it is excluded one by one. */
const excluded = ["root", "file", "database", "sharedpref", "external"]
  .map((domain) => `<exclude domain="${domain}" path="." />`)
  .join("");

const schemeResources = ({ isLight, foreground }: { isLight: boolean; foreground: string }) =>
  `<resources><bool name="is_light">${isLight}</bool><color name="foreground">#${foreground}</color><color name="selection">#33${foreground}</color></resources>`;

const RESOURCES = {
  "xml/data_extraction_rules.xml": `<data-extraction-rules><cloud-backup>${excluded}</cloud-backup><device-transfer>${excluded}</device-transfer></data-extraction-rules>`,
  "values/scheme.xml": schemeResources({ isLight: true, foreground: "1C1B1F" }),
  "values-night/scheme.xml": schemeResources({ isLight: false, foreground: "EDEDED" }),
};

/** What the system draws by itself. Left alone, the buttons of its dialogs and the selection in texts are teal. */
const STYLES = {
  "android:windowLightStatusBar": "@bool/is_light",
  "android:windowLightNavigationBar": "@bool/is_light",
  colorAccent: "@color/foreground",
  "android:textColorHighlight": "@color/selection",
};

/** Several packages bring an Android Gradle plugin of their own, which the usual half a gigabyte doesn't hold. */
const GRADLE_MEMORY = "-Xmx2048m -XX:MaxMetaspaceSize=1g";

/** The compiler refuses libraries that a much newer Kotlin has built, though it can read them. */
const READ_NEWER_KOTLIN = `
subprojects {
  tasks.withType(org.jetbrains.kotlin.gradle.tasks.KotlinCompile).configureEach {
    compilerOptions.freeCompilerArgs.add("-Xskip-metadata-version-check")
  }
}
`;

/** The task looks at script files only, and would keep the code of before after a change of a setting or a picture. */
const BUNDLE_ANEW = `
tasks.matching { it.name == "createBundleReleaseJsAndAssets" }.configureEach {
  outputs.upToDateWhen { false }
}
`;

/** A bundle of another command would have the settings or the key of development. */
const REFUSE_BUNDLE = `
gradle.taskGraph.whenReady { graph ->
  if (graph.hasTask(":app:bundleRelease") && !project.hasProperty("forStore"))
    throw new GradleException("Use \`npm run build:store\` to build for a store.")
}
`;

/** What the Android project holds beyond the settings that Expo has a name for. */
function withAndroidProject(config: ExpoConfig): ExpoConfig {
  const withManifest = withAndroidManifest(config, (android) => {
    // Without these, stores hide the app from devices that lack what its permissions are for.
    android.modResults.manifest["uses-feature"] = ["camera", "camera.autofocus", "microphone"].map((name) => ({
      $: { "android:name": `android.hardware.${name}`, "android:required": "false" },
    }));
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
  const withStyles = withAndroidStyles(withManifest, (android) => {
    for (const theme of ["AppTheme", "Theme.App.SplashScreen"]) {
      const { $ } = android.modResults.resources.style?.find((style) => style.$.name === theme) ?? {};
      if (!$) throw new Error(`The Android project has no style ${theme}`);
      for (const [name, value] of Object.entries(STYLES))
        android.modResults = Styles.assignStylesValue(android.modResults, { add: true, parent: $, name, value });
    }
    return android;
  });
  const withMemory = withGradleProperties(withStyles, (android) => {
    for (const property of android.modResults)
      if (property.type === "property" && property.key === "org.gradle.jvmargs") property.value = GRADLE_MEMORY;
    return android;
  });
  const withKotlin = withProjectBuildGradle(withMemory, (android) => {
    android.modResults.contents += READ_NEWER_KOTLIN;
    return android;
  });
  const withTasks = withAppBuildGradle(withKotlin, (android) => {
    android.modResults.contents += BUNDLE_ANEW + REFUSE_BUNDLE;
    return android;
  });
  return withDangerousMod(withTasks, [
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
    googleServicesFile: env.GOOGLE_SERVICES_FILE,
    adaptiveIcon: {
      backgroundColor: "#FFFFFF",
      foregroundImage: "./assets/images/icon-foreground.png",
      monochromeImage: "./assets/images/icon-foreground.png",
    },
    predictiveBackGestureEnabled: false,
    blockedPermissions: [
      "android.permission.SYSTEM_ALERT_WINDOW",
      "android.permission.ACCESS_WIFI_STATE",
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
    // Behind three buttons the system would draw a band of its own.
    ["expo-navigation-bar", { enforceContrast: false }],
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
