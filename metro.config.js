const { createHash } = require("node:crypto");

const { getDefaultConfig } = require("expo/metro-config");
const { withUniwindConfig } = require("uniwind/metro");

const { dependencies: unused } = require("./react-native.config");

const config = getDefaultConfig(__dirname);

// Settings are built into the code, so a changed setting must not meet code cached with the old one.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith("EXPO_PUBLIC_"));
config.cacheVersion = createHash("sha1").update(JSON.stringify(settings.sort())).digest("hex");

// In development, Expo also puts the .env files themselves into the bundle, even when it is told not to read them.
if (process.env.EXPO_NO_DOTENV) config.resolver.blockList = [config.resolver.blockList, /\/\.env/].flat();

// A module runs when something first uses what it exports, so that the first screen waits only for its own.
config.transformer.getTransformOptions = async () => ({
  transform: { experimentalImportSupport: true, inlineRequires: true },
});

// These have no web version. A file that uses one needs a sibling with the ending .web.ts.
const nativeOnly =
  /^(@react-native-firebase\/|@react-native-google-signin\/|@microsoft\/react-native-clarity|react-native-fbsdk-next)/;

const resolveDefault = config.resolver.resolveRequest;
config.resolver.resolveRequest = (context, name, platform) => {
  if (platform === "web" && nativeOnly.test(name)) {
    throw new Error(`${name} has no web version, but ${context.originModulePath} imports it on web`);
  }
  if (Object.hasOwn(unused, name)) return { type: "empty" };
  return (resolveDefault ?? context.resolveRequest)(context, name, platform);
};

module.exports = withUniwindConfig(config, {
  cssEntryFile: "./src/global.css",
  dtsFile: "./src/uniwind-types.d.ts",
});
