/*
 * Builds the global `expo` object that the app finds instead of Expo's native side. Each module in
 * `expoSpecs` becomes an object whose functions first check the number of their arguments, then
 * run the entry in `IMPLEMENTATIONS` or return nothing. Files are only keys in a store, and
 * uploads go to the test as requests. Actions that would leave the app, such as opening a browser,
 * are reported as events for the test to read.
 */
import { NativeRequest, NativeResponse } from "./fetch.mjs";
import { define, expoSpecs, report, reportOnce, requestFromTest, settings } from "./link.mjs";
import { EventEmitter, SharedObject } from "./shared-object.mjs";
import { stores } from "./storage.mjs";

class SharedRef extends SharedObject {}
class NativeModule extends EventEmitter {}

const CACHE = "file:///data/user/0/test/cache/";
const DOCUMENTS = "file:///data/user/0/test/files/";

const randomDigit = () => Math.floor(Math.random() * 16).toString(16);
/**
 * The fixed 4 marks a version 4 UUID. The 8 is one of the permitted variant digits, so only the x
 * places are random.
 */
const uuid = () => "xxxxxxxx-xxxx-4xxx-8xxx-xxxxxxxxxxxx".replace(/x/g, randomDigit);

const files = stores.get("files");
class FileSystemPath extends SharedObject {
  constructor(uri) {
    super();
    this.uri = uri;
  }
  validatePath() {}
  get exists() {
    // The picked document lies outside the store, so it counts as existing by its address alone.
    return this.uri === DOCUMENT.uri || files.has(this.uri);
  }
  get size() {
    return 5;
  }
  create() {
    files.set(this.uri, "");
  }
  delete() {
    files.delete(this.uri);
  }
  listAsRecords() {
    // Matches by prefix, so files in nested directories are listed too, and each entry is given as
    // a file.
    const found = [...files.keys()].filter((uri) => uri.startsWith(this.uri));
    return found.map((uri) => ({ uri, isDirectory: false }));
  }
}

class FileSystemUploadTask extends SharedObject {
  start(url, file, { httpMethod, headers }) {
    return new Promise((resolve, reject) => {
      let responseStatus = 0;
      requestFromTest(
        { what: "fetch", url, method: httpMethod, headers, body: "bytes" },
        ({ status, error, isLast }) => {
          // Keeps the first status that is set, since later parts of a response may come without
          // one and the upload resolves only at the last part.
          responseStatus ||= status;
          if (error) return reject(new Error(error));
          if (!isLast) return;
          // Progress is reported once, just before the end. The 5 bytes agree with the `size` of
          // every file here.
          this.emit("progress", { bytesSent: 5, totalBytes: 5 });
          resolve({ status: responseStatus, headers: {}, body: "" });
        },
      );
    });
  }
  cancel() {}
}

const LOCALE = {
  languageTag: "en-GB",
  languageCode: "en",
  languageScriptCode: null,
  regionCode: "GB",
  languageRegionCode: "GB",
  textDirection: "ltr",
};
const PHOTO = { uri: `${CACHE}photo.jpg`, width: 1200, height: 900, fileName: "photo.jpg", mimeType: "image/jpeg" };
const DOCUMENT = { uri: "content://documents/document/7", name: "notes.pdf", size: 5, mimeType: "application/pdf" };

const askPermission = async () => ({ status: "granted", granted: true, canAskAgain: true, expires: "never" });

/** Functions and constants that the app needs to work. All other functions only check their arguments. */
const IMPLEMENTATIONS = {
  ExponentConstants: {
    executionEnvironment: "bare",
    systemFonts: [],
    sessionId: uuid(),
    manifest: JSON.stringify(settings.manifest),
    platform: { android: {} },
  },
  ExpoLocalization: {
    getLocales: () => [LOCALE],
    getCalendars: () => [{ calendar: "gregory", uses24hourClock: true, firstWeekday: 2, timeZone: "Europe/London" }],
  },
  ExpoCrypto: {
    randomUUID: uuid,
    // Writing to a byte array cuts off the fraction, so 255.9 becomes 255 and the values stay
    // within 0 to 255.
    getRandomValues: (array) => void array.forEach((_, index) => (array[index] = Math.random() * 256)),
  },
  ExpoLinking: { getLinkingURL: () => settings.openedBy ?? null },
  ExpoNetwork: { getNetworkStateAsync: async () => ({ type: "WIFI", isConnected: true, isInternetReachable: true }) },
  ExpoClipboard: { setStringAsync: async (text) => report("event", `copies ${text}`) },
  ExpoWebBrowser: { openBrowserAsync: async (url) => report("event", `browses ${url}`) },
  ExpoFetchModule: { NativeResponse, NativeRequest },
  ExpoQuickActions: { initial: null, maxCount: 4, isSupported: async () => true },
  ExpoSpeechRecognition: { requestPermissionsAsync: askPermission },
  ExpoCamera: { getCameraPermissionsAsync: askPermission, requestCameraPermissionsAsync: askPermission },
  ExpoFontLoader: { getLoadedFonts: () => [] },
  ExponentImagePicker: {
    async launchImageLibraryAsync() {
      // Stores the photo as the picker would, so that the app finds it to exist afterwards.
      files.set(PHOTO.uri, "");
      return { canceled: false, assets: [PHOTO] };
    },
  },
  ExpoDocumentPicker: { getDocumentAsync: async () => ({ canceled: false, assets: [DOCUMENT] }) },
  FileSystem: {
    FileSystemUploadTask,
    FileSystemFile: FileSystemPath,
    FileSystemDirectory: FileSystemPath,
    documentDirectory: DOCUMENTS,
    cacheDirectory: CACHE,
    bundleDirectory: "asset:///",
    // Fetches nothing and resolves with the address of the target.
    downloadFileAsync: async (url, to) => to.uri,
  },
};

/** Android refuses a call with too few or too many arguments. The Kotlin source says how many a function takes. */
function checkCount(name, { params, hasUnknownParams }, isMethod, count) {
  if (hasUnknownParams) return;
  // The promise is filled in by the native side and the first parameter of a method is its own
  // object, so neither counts as an argument. A method with `(view: V, a: Int, b: Int?, p:
  // Promise)` keeps a and b.
  const taken = params.filter((param) => !/:\s*(\w+\.)?Promise$/.test(param)).slice(isMethod ? 1 : 0);
  // Optional parameters can be left out only at the end. With a and `b: Int?` the last required
  // one has index 0, so 1 or 2 arguments are accepted. If all are optional, the index is -1 and
  // the least is 0.
  const least = taken.findLastIndex((param) => !param.endsWith("?")) + 1;
  if (count >= least && count <= taken.length) return;
  reportOnce("fault", `${name} takes ${least} to ${taken.length} arguments, not ${count}`);
}

const nativeFunction = (name, spec, implementation, isMethod = false) =>
  function (...args) {
    checkCount(name, spec, isMethod, args.length);
    // Passes on `this`, so an implementation works on the object it was called on.
    if (implementation) return implementation.apply(this, args);
    return spec.isAsync ? Promise.resolve() : undefined;
  };

function nativeClass(name, { functions }) {
  const made = class extends SharedObject {};
  for (const [method, spec] of Object.entries(functions)) {
    // Static functions belong to the class itself. The others go on the prototype, where the check
    // leaves out the parameter for the object.
    const owner = spec.isStatic ? made : made.prototype;
    owner[method] = nativeFunction(`${name}.${method}`, spec, undefined, !spec.isStatic);
  }
  return made;
}

function createModule([name, { functions, classes }]) {
  const implementation = IMPLEMENTATIONS[name] ?? {};
  // Copies constants and classes along with the functions. The loop below then puts the argument
  // check in front of the functions that the spec lists.
  const module = Object.assign(new NativeModule(), implementation);
  for (const [method, spec] of Object.entries(functions)) {
    module[method] = nativeFunction(`${name}.${method}`, spec, implementation[method]);
  }
  // A class from `IMPLEMENTATIONS` stays as it is. Only the missing ones are generated from their
  // signatures.
  for (const [made, spec] of Object.entries(classes)) module[made] ??= nativeClass(`${name}.${made}`, spec);
  return [name, module];
}

define({
  expo: {
    EventEmitter,
    SharedObject,
    SharedRef,
    NativeModule,
    modules: Object.fromEntries(Object.entries(expoSpecs).map(createModule)),
    uuidv4: uuid,
    uuidv5: uuid,
    cacheDir: CACHE,
    documentsDir: DOCUMENTS,
    reloadAppAsync: async () => {},
    installOnUIRuntime() {},
    getViewConfig(name, view) {
      const { views } = expoSpecs[name];
      // Falls back to the module's first view when the given name isn't among its views.
      const { properties, events } = views[view] ?? Object.values(views)[0];
      // React Native looks up an event by its native name, so `onLoad` is registered as `topLoad`
      // and points back to `onLoad`.
      const eventOf = (event) => [event.replace(/^on/, "top"), { registrationName: event }];
      return {
        validAttributes: Object.fromEntries(properties.map((property) => [property, true])),
        directEventTypes: Object.fromEntries(events.map(eventOf)),
      };
    },
  },
});
