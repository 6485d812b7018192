require("./scripts/lib/development-settings");
// Expo puts its native fetch in the place of Node's; this keeps Node's in tests.
process.env.EXPO_PUBLIC_USE_RN_FETCH = "1";
process.env.TZ = "UTC";

// Besides React Native's and Expo's own, these are published as ES modules and need transforming.
const esm = ["uniwind", "@legendapp/list", "firebase", "@firebase"];

const shared = {
  moduleNameMapper: {
    "\\.css$": "<rootDir>/scripts/test-support/empty.js",
    "^@/assets/(.*)$": "<rootDir>/assets/$1",
    "^@/(.*)$": "<rootDir>/src/$1",
    // Both resolve to ES modules that require() does not take.
    "^lucide-react-native/icons/(.*)$": "<rootDir>/node_modules/lucide-react-native/dist/cjs/icons/$1.js",
  },
  setupFilesAfterEnv: ["<rootDir>/scripts/test-support/real-clock.js"],
  testPathIgnorePatterns: ["/node_modules/", "/android/", "/dist/", "/e2e/"],
  modulePathIgnorePatterns: ["<rootDir>/android/", "<rootDir>/dist/"],
};

/** @type {import('jest').Config} */
module.exports = {
  // A busy machine takes its time.
  testTimeout: 60_000,
  projects: [
    {
      // Plain logic: no React Native, so it starts in a second.
      ...shared,
      displayName: "logic",
      testEnvironment: "node",
      testMatch: ["<rootDir>/src/**/*.test.ts"],
      setupFiles: ["<rootDir>/scripts/test-support/logic-setup.js"],
      transform: {
        "\\.m?[jt]sx?$": ["babel-jest", { caller: { name: "metro", bundler: "jest", platform: "android" } }],
      },
      transformIgnorePatterns: [`/node_modules/(?!(${esm.join("|")})/)`],
    },
    {
      // Components, rendered to React Native's own host elements as on Android.
      ...shared,
      preset: "jest-expo/android",
      displayName: "components",
      testMatch: ["<rootDir>/src/**/*.test.tsx"],
      resolver: "react-native-worklets/jest/resolver.js",
      setupFiles: ["react-native-gesture-handler/jestSetup"],
      setupFilesAfterEnv: [...shared.setupFilesAfterEnv, "<rootDir>/scripts/test-support/components-setup.js"],
      transformIgnorePatterns: [
        `/node_modules/(?!(\\.pnpm|react-native|@react-native|expo|@expo|standard-navigation|${esm.join("|")}))`,
        "/node_modules/react-native-reanimated/plugin/",
        "/node_modules/@react-native/babel-preset/",
      ],
    },
  ],
};
