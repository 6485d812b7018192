/*
 * Stands in for React Native's native modules, so the app's JavaScript runs without a device. Each
 * module is built on first use from its signatures in `turboSpecs`: a call is checked against the
 * declared types, then goes to `IMPLEMENTATIONS` or returns an empty value. Replies travel the
 * other way through the JavaScript modules that the app registers, mostly as device events.
 * Network requests are passed to the test, and dialogs, opened links and errors are reported to
 * it.
 */
import { bytesOf, textOf } from "./bytes.mjs";
import { addTimer, inMicrotask } from "./clock.mjs";
import { define, kindOf, now, report, reportOnce, requestFromTest, runGuarded, settings, turboSpecs } from "./link.mjs";
import { installReanimated } from "./reanimated.mjs";
import { nitro, stores } from "./storage.mjs";
import { dom, insets, screen } from "./views.mjs";
import { installWorklets } from "./worklets.mjs";

/**
 * Holds functions that return the modules, not the modules themselves, so a module is first asked
 * for when something is sent to it.
 */
const callable = new Map();
/** A JavaScript module that the app has registered for calls from the native side. */
export const appModule = (name) => callable.get(name)();
/**
 * Needs the app to have registered its event emitter. Before that there is nothing to call, and
 * this throws.
 */
export const emitDeviceEvent = (name, body) => appModule("RCTDeviceEventEmitter").emit(name, body);

define({
  RN$Bridgeless: true,
  RN$useAlwaysAvailableJSErrorHandling: false,
  RN$isRuntimeReady: () => true,
  RN$hasHandledFatalException: () => false,
  RN$notifyOfFatalException: () => {},
  RN$inExceptionHandler: () => false,
  RN$handleException: () => false,
  RN$registerExceptionListener: () => {},
  RN$registerCallableModule: (name, get) => void callable.set(name, get),
  __nativeComponentRegistry__hasComponent: () => true,
  // Components with the old architecture describe their properties here.
  RN$LegacyInterop_UIManager_getConstants: () => ({}),
  RN$LegacyInterop_UIManager_getConstantsForViewManager: (name) => ({
    Manager: name,
    NativeProps: {},
    bubblingEventTypes: {},
    directEventTypes: {},
    Commands: {},
  }),
  RN$LegacyInterop_UIManager_getDefaultEventTypes: () => ({}),
});

/**
 * Physical pixels, where `screen` is in layout units: 412 × 2.625 is about 1080 and 915 × 2.625
 * about 2400. The scale and density are kept from `screen`.
 */
const pixels = { ...screen, width: 1080, height: 2400 };
const blobs = new Map();
/**
 * Maps the app's own request ids to the numbers that the test knows, which an abort needs.
 */
const requests = new Map();

const callsBackWith =
  (value) =>
  (...args) =>
    inMicrotask(() => args.at(-1)(value));

/** The texts that the app has announced to screen readers. */
export const announcements = [];

/** Functions that the app needs to work. All others check their arguments and return an empty value of their type. */
const IMPLEMENTATIONS = {
  PlatformConstants: {
    getConstants: () => ({
      reactNativeVersion: { major: 0, minor: 86, patch: 3, prerelease: null },
      Version: 36,
      Release: "16",
      Model: "Pixel",
      uiMode: "normal",
    }),
  },
  DeviceInfo: {
    getConstants: () => ({
      Dimensions: { windowPhysicalPixels: pixels, screenPhysicalPixels: pixels },
      isEdgeToEdge: true,
    }),
  },
  SourceCode: { getConstants: () => ({ scriptURL: "assets://index.android.bundle" }) },
  StatusBarManager: { getConstants: () => ({ HEIGHT: insets.top, DEFAULT_BACKGROUND_COLOR: 0 }) },
  I18nManager: { getConstants: () => ({ isRTL: false, doLeftAndRightSwapInRTL: true, localeIdentifier: "en_GB" }) },
  AppState: {
    getConstants: () => ({ initialAppState: "active" }),
    // Answers later rather than during the call, as the native side does.
    getCurrentAppState: (onState) => inMicrotask(() => onState({ app_state: "active" })),
  },
  Appearance: { getColorScheme: () => "light" },
  AccessibilityInfo: {
    isReduceMotionEnabled: callsBackWith(false),
    isTouchExplorationEnabled: callsBackWith(false),
    isAccessibilityServiceEnabled: callsBackWith(false),
    announceForAccessibility: (text) => void announcements.push(text),
  },
  DeviceEventManager: { invokeDefaultBackPressHandler: () => report("event", "the back button leaves the app") },
  IntentAndroid: {
    getInitialURL: async () => settings.openedBy ?? null,
    canOpenURL: async () => true,
    openURL: async (url) => report("event", `opens ${url}`),
  },
  ExceptionsManager: {
    reportException({ isFatal, originalMessage, message, stack = [], componentStack = "" }) {
      // Takes the 12 innermost frames, which keeps the report readable. The component stack
      // follows as the last entry.
      const lines = stack
        .slice(0, 12)
        .map(({ methodName, lineNumber, column }) => `${methodName} ${lineNumber}:${column}`);
      report(isFatal ? "crash" : "error", [originalMessage || message, ...lines, componentStack].join("\n"));
    },
  },
  NativeMicrotasksCxx: { queueMicrotask: (callback) => inMicrotask(() => runGuarded("a microtask", callback)) },
  NativeIdleCallbacksCxx: {
    // Claims 40 ms of free time at each check, so idle work that asks for the time left isn't told
    // to stop.
    requestIdleCallback: (callback) => addTimer(() => callback({ didTimeout: false, timeRemaining: () => 40 }), 5),
  },
  NativePerformanceCxx: { now, mark: now, measure: () => [now(), 0] },
  BlobModule: {
    getConstants: () => ({ BLOB_URI_SCHEME: "content", BLOB_URI_HOST: "test.blobs" }),
    // Joins the parts into one string under the blob's id, which is where `readAsText` looks for
    // it.
    createFromParts: (parts, id) => void blobs.set(id, parts.map((part) => part.data).join("")),
  },
  FileReaderModule: { readAsText: async (blob) => blobs.get(blob.blobId) ?? "" },
  Networking: {
    sendRequest(method, url, id, headers, data, responseType) {
      const event = (name, ...rest) => emitDeviceEvent(name, [id, ...rest]);
      // One reply can come in several parts, and each is turned into the events that
      // XMLHttpRequest listens for: status first, then data, then completion.
      const number = requestFromTest({ what: "fetch", method, url, headers, body: data?.string }, (response) => {
        // Returns at once, so a failed request isn't completed a second time below when the same
        // part is also the last.
        if (response.error) return event("didCompleteNetworkResponse", response.error, false);
        if (response.status) {
          event("didReceiveNetworkResponse", response.status, Object.fromEntries(response.headers), response.url);
        }
        if (response.data) {
          // Data arrives in base64. It is decoded only for text; other response types get it as it
          // came.
          event("didReceiveNetworkData", responseType === "text" ? textOf(bytesOf(response.data)) : response.data);
        }
        if (response.isLast) event("didCompleteNetworkResponse", null);
      });
      requests.set(id, number);
    },
    // The response to an abort is of no interest, hence the empty listener.
    abortRequest: (id) => requestFromTest({ what: "abort", request: requests.get(id) }, () => {}),
  },
  DialogManagerAndroid: {
    getConstants: () => ({
      buttonClicked: "buttonClicked",
      dismissed: "dismissed",
      buttonPositive: -1,
      buttonNegative: -2,
      buttonNeutral: -3,
    }),
    // Shows nothing. The test reads the title, message and buttons from the reported
    // configuration.
    showAlert: (config) => report("event", `dialog ${JSON.stringify(config)}`),
  },
  RNCSafeAreaContext: {
    getConstants: () => ({
      initialWindowMetrics: { insets, frame: { x: 0, y: 0, width: screen.width, height: screen.height } },
    }),
  },
  RNGestureHandlerModule: { install: () => true },
  NativeAnimatedModule: {
    // Skips the frames in between: after 50 ms the animation counts as finished at its target
    // value. Code that waits for the end goes on, but no intermediate values are seen.
    startAnimatingNode: (animation, node, { toValue }, onEnd) =>
      addTimer(() => onEnd({ finished: true, value: toValue, offset: 0 }), 50),
    getValue: (node, onValue) => inMicrotask(() => onValue(0)),
  },
  NitroModules: { install: () => void (globalThis.NitroModulesProxy = nitro) },
  WorkletsModule: { installTurboModule: installWorklets, start: () => true },
  ReanimatedModule: { installTurboModule: installReanimated },
  NativeRNFBTurboApp: {
    getConstants: () => ({
      NATIVE_FIREBASE_APPS: [
        {
          appConfig: { name: "[DEFAULT]", automaticDataCollectionEnabled: true },
          options: { apiKey: "demo", appId: "demo", projectId: "demo" },
        },
      ],
      FIREBASE_RAW_JSON: "{}",
    }),
  },
  NativeRNFBTurboAppCheck: { getToken: async () => ({ token: "app-check-token" }) },
  RNGoogleSignin: { playServicesAvailable: async () => true },
  RNCWebViewModule: { clearWebData: () => stores.get("pages").clear(), hasWebView: () => true },
  NativeDOMCxx: dom,
};
// The same animation module can be requested under either name, so both share one implementation.
IMPLEMENTATIONS.NativeAnimatedTurboModule = IMPLEMENTATIONS.NativeAnimatedModule;

/**
 * Types that aren't listed here, such as unions or references to other types, have no kind, and
 * `checkCall` lets any value pass for them.
 */
const KINDS = {
  StringTypeAnnotation: "string",
  StringLiteralTypeAnnotation: "string",
  StringLiteralUnionTypeAnnotation: "string",
  NumberTypeAnnotation: "number",
  DoubleTypeAnnotation: "number",
  FloatTypeAnnotation: "number",
  Int32TypeAnnotation: "number",
  NumberLiteralTypeAnnotation: "number",
  BooleanTypeAnnotation: "boolean",
  ArrayTypeAnnotation: "array",
  ObjectTypeAnnotation: "object",
  GenericObjectTypeAnnotation: "object",
  TypeAliasTypeAnnotation: "object",
  FunctionTypeAnnotation: "function",
};

/** React Native refuses a call with too many arguments, or with one of another type. */
function checkCall(name, params, args) {
  // Only too many arguments are reported here. A missing one shows up below as undefined, and is a
  // fault unless its parameter is optional or nullable.
  if (args.length > params.length) reportOnce("fault", `${name} takes ${params.length} arguments, not ${args.length}`);
  params.forEach(({ name: param, optional, typeAnnotation: type }, index) => {
    const value = args[index];
    const isNullable = type.type === "NullableTypeAnnotation";
    // Looks inside a nullable type for the real one. For a nullable string, null and “a” pass
    // while 5 is reported.
    const kind = KINDS[(isNullable ? type.typeAnnotation : type).type];
    // The conditional decides first: a missing value depends only on whether it may be missing,
    // and any other value on its kind.
    const isValid = value === undefined || value === null ? isNullable || optional : kindOf(value) === kind;
    if (kind && !isValid) reportOnce("fault", `${name}: "${param}" must be ${kind}, not ${JSON.stringify(value)}`);
  });
}

const EMPTY = { boolean: false, string: "", number: 0, array: [], object: {} };

function emptyResultOf(type) {
  // Unwraps the promise, so a function that promises a boolean resolves to false.
  if (type?.type === "PromiseTypeAnnotation") return Promise.resolve(emptyResultOf(type.elementType));
  // Gives undefined for void, nullable and unlisted types, since they have no entry.
  return EMPTY[KINDS[type?.type]];
}

function createModule(name) {
  // Without this module, the app's code uses its own defaults of the feature flags.
  if (name === "NativeReactNativeFeatureFlagsCxx") return {};
  const spec = turboSpecs[name];
  // Null tells the app that the module doesn't exist, so it can do without it or complain by
  // itself.
  if (!spec) return null;
  const implementation = IMPLEMENTATIONS[name] ?? {};
  const module = {};
  // Goes by the signatures, so an implementation under a name that the spec doesn't list is never
  // reachable from the app.
  for (const [method, { params, returns }] of Object.entries(spec.methods)) {
    module[method] = (...args) => {
      checkCall(`${name}.${method}`, params, args);
      return implementation[method] ? implementation[method](...args) : emptyResultOf(returns);
    };
  }
  // Listeners for a module's own events can subscribe and unsubscribe, but nothing is ever sent to
  // them.
  for (const event of spec.events) module[event] = () => ({ remove: () => {} });
  return module;
}

const modules = new Map();

function nativeModule(name) {
  // Asks with `has`, so a null for a missing module is remembered too. Repeated look-ups give the
  // same object, and anything the app stores on it remains.
  if (!modules.has(name)) modules.set(name, createModule(name));
  return modules.get(name);
}

// Offers the modules in both ways that React Native looks for them: by a function call and as
// properties. The proxy answers symbols with undefined, because JavaScript itself asks for those
// and they name no module.
define({
  __turboModuleProxy: nativeModule,
  nativeModuleProxy: new Proxy(
    {},
    { get: (_, name) => (typeof name === "string" ? nativeModule(name) : undefined), has: () => true },
  ),
});
