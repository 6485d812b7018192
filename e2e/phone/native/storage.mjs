import { kindOf, settings } from "./link.mjs";

/**
 * All that the app has stored on the device, by store. "files" holds its files, "pages" the data of web pages. A test
 * can pass it on to the next start.
 */
export const stores = new Map(
  Object.entries({ files: {}, pages: { cookie: "of a page" }, ...settings.stored }).map(([id, values]) => [
    id,
    new Map(Object.entries(values)),
  ]),
);

function openStore({ id }) {
  if (!stores.has(id)) stores.set(id, new Map());
  const values = stores.get(id);
  const listeners = new Set();
  const notifyListeners = (key) => listeners.forEach((listener) => listener(key));
  const typed = (type) => (key) => (typeof values.get(key) === type ? values.get(key) : undefined);
  return {
    id,
    set(key, value) {
      if (typeof key !== "string" || !key) throw new Error("MMKV: the key is empty");
      if (!["string", "number", "boolean"].includes(typeof value)) {
        throw new Error(`MMKV.set(${key}): Cannot convert ${kindOf(value)}`);
      }
      values.set(key, value);
      notifyListeners(key);
    },
    getString: typed("string"),
    getNumber: typed("number"),
    getBoolean: typed("boolean"),
    contains: (key) => values.has(key),
    remove(key) {
      const isRemoved = values.delete(key);
      if (isRemoved) notifyListeners(key);
      return isRemoved;
    },
    getAllKeys: () => [...values.keys()],
    clearAll: () => values.clear(),
    addOnValueChangedListener(listener) {
      listeners.add(listener);
      return { remove: () => listeners.delete(listener) };
    },
  };
}

const HYBRIDS = {
  MMKVFactory: { defaultMMKVInstanceId: "mmkv.default", initializeMMKV: () => {}, createMMKV: openStore },
  MMKVPlatformContext: {
    getBaseDirectory: () => "/data/user/0/test/files/mmkv",
    getAppGroupDirectory: () => undefined,
  },
};

export const nitro = {
  version: settings.nitroVersion,
  buildType: "release",
  createHybridObject(name) {
    if (!HYBRIDS[name]) throw new Error(`Nitro has no "${name}"`);
    return HYBRIDS[name];
  },
  hasHybridObject: (name) => name in HYBRIDS,
  isHybridObject: () => false,
  box: (object) => ({ unbox: () => object }),
};
