import { bytesOf, textOf } from "./bytes.mjs";
import { addTimer, later } from "./clock.mjs";
import { ask, attempt, define, kindOf, now, settings, tell, tellOnce, turboSpecs } from "./link.mjs";
import { installReanimated } from "./reanimated.mjs";
import { nitro, stores } from "./storage.mjs";
import { dom, insets, screen } from "./views.mjs";
import { installWorklets } from "./worklets.mjs";

const callable = new Map();
/** A module of the app, by the name under which the native side calls it. */
export const appModule = (name) => callable.get(name)();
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
  // Of a component that is written the old way, the app learns the properties from here.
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

const pixels = { ...screen, width: 1080, height: 2400 };
const blobs = new Map();
const requests = new Map();

const eventually =
  (value) =>
  (...args) =>
    later(() => args.at(-1)(value));

/** What a screen reader was told to say. */
export const announcements = [];

/** What a module gives beyond the bare types of its specification. */
const OWN = {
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
    getCurrentAppState: (onState) => later(() => onState({ app_state: "active" })),
  },
  Appearance: { getColorScheme: () => "light" },
  AccessibilityInfo: {
    isReduceMotionEnabled: eventually(false),
    isTouchExplorationEnabled: eventually(false),
    isAccessibilityServiceEnabled: eventually(false),
    announceForAccessibility: (text) => void announcements.push(text),
  },
  DeviceEventManager: { invokeDefaultBackPressHandler: () => tell("event", "the back button leaves the app") },
  IntentAndroid: {
    getInitialURL: async () => settings.openedBy ?? null,
    canOpenURL: async () => true,
    openURL: async (url) => tell("event", `opens ${url}`),
  },
  ExceptionsManager: {
    reportException({ isFatal, originalMessage, message, stack = [], componentStack = "" }) {
      const lines = stack
        .slice(0, 12)
        .map(({ methodName, lineNumber, column }) => `${methodName} ${lineNumber}:${column}`);
      tell(isFatal ? "crash" : "error", [originalMessage || message, ...lines, componentStack].join("\n"));
    },
  },
  NativeMicrotasksCxx: { queueMicrotask: (work) => later(() => attempt("a microtask", work)) },
  NativeIdleCallbacksCxx: {
    requestIdleCallback: (work) => addTimer(() => work({ didTimeout: false, timeRemaining: () => 40 }), 5),
  },
  NativePerformanceCxx: { now, mark: now, measure: () => [now(), 0] },
  BlobModule: {
    getConstants: () => ({ BLOB_URI_SCHEME: "content", BLOB_URI_HOST: "test.blobs" }),
    createFromParts: (parts, id) => void blobs.set(id, parts.map((part) => part.data).join("")),
  },
  FileReaderModule: { readAsText: async (blob) => blobs.get(blob.blobId) ?? "" },
  Networking: {
    sendRequest(method, url, id, headers, data, responseType) {
      const event = (name, ...rest) => emitDeviceEvent(name, [id, ...rest]);
      const number = ask({ what: "fetch", method, url, headers, body: data?.string }, (answer) => {
        if (answer.error) return event("didCompleteNetworkResponse", answer.error, false);
        if (answer.status) {
          event("didReceiveNetworkResponse", answer.status, Object.fromEntries(answer.headers), answer.url);
        }
        if (answer.data) {
          event("didReceiveNetworkData", responseType === "text" ? textOf(bytesOf(answer.data)) : answer.data);
        }
        if (answer.isLast) event("didCompleteNetworkResponse", null);
      });
      requests.set(id, number);
    },
    abortRequest: (id) => ask({ what: "abort", request: requests.get(id) }, () => {}),
  },
  DialogManagerAndroid: {
    getConstants: () => ({
      buttonClicked: "buttonClicked",
      dismissed: "dismissed",
      buttonPositive: -1,
      buttonNegative: -2,
      buttonNeutral: -3,
    }),
    showAlert: (config) => tell("event", `dialog ${JSON.stringify(config)}`),
  },
  RNCSafeAreaContext: {
    getConstants: () => ({
      initialWindowMetrics: { insets, frame: { x: 0, y: 0, width: screen.width, height: screen.height } },
    }),
  },
  RNGestureHandlerModule: { install: () => true },
  NativeAnimatedModule: {
    startAnimatingNode: (animation, node, { toValue }, onEnd) =>
      addTimer(() => onEnd({ finished: true, value: toValue, offset: 0 }), 50),
    getValue: (node, onValue) => later(() => onValue(0)),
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
  RNCWebViewModule: { clearWebData: () => stores.get("pages").clear() },
  NativeDOMCxx: dom,
};
OWN.NativeAnimatedTurboModule = OWN.NativeAnimatedModule;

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

/** The native call refuses arguments of another number or kind. */
function checkCall(name, params, args) {
  if (args.length > params.length) tellOnce("fault", `${name} takes ${params.length} arguments, not ${args.length}`);
  params.forEach(({ name: param, optional, typeAnnotation: type }, index) => {
    const value = args[index];
    const isNullable = type.type === "NullableTypeAnnotation";
    const kind = KINDS[(isNullable ? type.typeAnnotation : type).type];
    const isGood = value === undefined || value === null ? isNullable || optional : kindOf(value) === kind;
    if (kind && !isGood) tellOnce("fault", `${name}: "${param}" must be ${kind}, not ${JSON.stringify(value)}`);
  });
}

const EMPTY = { boolean: false, string: "", number: 0, array: [], object: {} };

function answerOf(type) {
  if (type?.type === "PromiseTypeAnnotation") return Promise.resolve(answerOf(type.elementType));
  return EMPTY[KINDS[type?.type]];
}

function createModule(name) {
  // The defaults of the feature flags are those that the code has itself.
  if (name === "NativeReactNativeFeatureFlagsCxx") return {};
  const spec = turboSpecs[name];
  if (!spec) return null;
  const own = OWN[name] ?? {};
  const module = {};
  for (const [method, { params, returns }] of Object.entries(spec.methods)) {
    module[method] = (...args) => {
      checkCall(`${name}.${method}`, params, args);
      return own[method] ? own[method](...args) : answerOf(returns);
    };
  }
  for (const event of spec.events) module[event] = () => ({ remove: () => {} });
  return module;
}

const modules = new Map();

function nativeModule(name) {
  if (!modules.has(name)) modules.set(name, createModule(name));
  return modules.get(name);
}

define({
  __turboModuleProxy: nativeModule,
  nativeModuleProxy: new Proxy(
    {},
    { get: (_, name) => (typeof name === "string" ? nativeModule(name) : undefined), has: () => true },
  ),
});
