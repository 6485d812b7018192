const { readdirSync } = require("node:fs");
const { join } = require("node:path");

global.__DEV__ = true;

// Native modules don't load in Node, so platform files are replaced by their browser twins. Tests can still mock them.
const platform = join(__dirname, "../../src/platform");
for (const file of readdirSync(platform, { recursive: true, encoding: "utf8" })) {
  const [name, isTwin] = file.split(/(\.web)\.tsx?$/);
  if (isTwin) jest.doMock(join(platform, name), () => require(join(platform, `${name}.web`)));
}
jest.doMock(join(platform, "device/reduce-motion"), () => ({ watchReduceMotion: () => {} }));
jest.doMock(join(platform, "device/app-in-front"), () => ({ watchAppInFront: () => () => {} }));
jest.doMock(join(platform, "interaction/announce"), () => ({ announce: () => {} }));
jest.doMock(join(platform, "device/locales"), () => ({
  deviceLocales: () => [{ languageCode: "en", languageTag: "en-US", regionCode: "US", languageRegionCode: "US" }],
}));

// Compiled code reads process.env through this module, which Node can't load.
jest.doMock("expo/virtual/env", () => ({ env: process.env }));

jest.doMock("react-native-mmkv", () => ({
  createMMKV: () => {
    const values = new Map();
    return {
      getString: (key) => values.get(key),
      set: (key, value) => void values.set(key, value),
      remove: (key) => values.delete(key),
      getAllKeys: () => [...values.keys()],
      clearAll: () => values.clear(),
    };
  },
}));

// Info logs would only clutter the test output.
console.info = () => {};
console.debug = () => {};
