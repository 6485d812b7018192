/**
 * The UI thread. On a phone, worklets run in a second engine: they get copies of values, and can't call functions that
 * are no worklets. Here both run in one engine, but worklets get copies and another global object as well.
 */
import { addTimer } from "./clock.mjs";
import { describe, kindOf, now, report, settings } from "./link.mjs";
import { nativeState } from "./nodes.mjs";

const LANGUAGE =
  "Object Array Map Set WeakMap WeakSet WeakRef Math JSON Number String Boolean Symbol BigInt RegExp Error TypeError " +
  "RangeError Date Promise Proxy Reflect ArrayBuffer DataView Uint8Array Int8Array Uint16Array Int16Array Uint32Array " +
  "Int32Array Float32Array Float64Array Uint8ClampedArray parseInt parseFloat isNaN isFinite NaN Infinity undefined";
/** Functions that the UI thread has in a version of its own. */
const OWN =
  "queueMicrotask requestAnimationFrame cancelAnimationFrame setTimeout clearTimeout setInterval clearInterval " +
  "setImmediate clearImmediate";
/** Globals that are undefined on the UI thread. */
const UNKNOWN = "window self fetch URL URLSearchParams nativeFabricUIManager expo process alert require";

/** The global object of the UI thread. */
export const ui = {
  _WORKLET: true,
  __RUNTIME_KIND: 2,
  __RUNTIME_NAME: "UI",
  __DEV__: false,
  _WORKLETS_BUNDLE_MODE_ENABLED: false,
  performance: { now },
  _getAnimationTimestamp: now,
  _toString: String,
  _log: (value) => report("log", `UI: ${value}`),
  _beginSection() {},
  _endSection() {},
  _scheduleTimeoutCallback: (delay, id) =>
    void addTimer(() => onUI("a timeout", () => ui.__runTimeoutCallback(id)), delay),
  __nativeRequestAnimationFrame: (callback) => void addTimer(() => onUI("a frame", () => callback(now())), 16),
  evalWithSourceUrl: runOnUI,
};
for (const name of LANGUAGE.split(" ")) ui[name] = globalThis[name];
ui.global = ui.globalThis = ui;

const scope = {
  globalThis: ui,
  global: ui,
  _WORKLET: true,
  performance: ui.performance,
  console: new Proxy({}, { get: (_, method) => ui.console[method] }),
};
for (const name of OWN.split(" ")) scope[name] = (...args) => ui[name](...args);
for (const name of UNKNOWN.split(" ")) scope[name] = undefined;

function runOnUI(code) {
  return new Function(...Object.keys(scope), `return ${code}`)(...Object.values(scope));
}

let isUI = false;

function onThread(isUIThread, callback) {
  const before = isUI;
  isUI = isUIThread;
  try {
    return callback();
  } finally {
    isUI = before;
  }
}

function calledOnUI(callback) {
  return onThread(true, () => {
    const result = callback();
    ui.__callMicrotasks?.();
    return result;
  });
}

/** Runs code on the UI thread, where an error ends the app. It is reported as a crash. */
export function onUI(where, callback) {
  try {
    return calledOnUI(callback);
  } catch (error) {
    report("crash", `on the UI thread, ${where}: ${describe(error)}`);
  }
}

/** What each ref stands for. The threads exchange refs: `make` builds a copy of the value on the thread that asks. */
const contents = new WeakMap();

function createRef(content) {
  const ref = { __serializableRef: true };
  contents.set(ref, content);
  return ref;
}

export function contentOf(ref) {
  if (ref === undefined) return { make: () => undefined };
  const content = Object(ref) === ref ? contents.get(ref) : undefined;
  if (!content) throw new Error(`[Worklets] Expecting the object to be of type SerializableJSRef, got ${kindOf(ref)}`);
  return content;
}

const deserialize = (ref) => contentOf(ref).make();
const currentGlobal = () => (isUI ? ui : globalThis);

/** On the UI thread, a retained value is built once and then reused. */
function retained(make, isRetained = true) {
  let kept;
  return () => (isUI && isRetained ? (kept ??= make()) : make());
}

const serializeValue = (value) => createRef({ make: () => value });

function serializeObject(object, isRetained, source) {
  const entries = Object.entries(object).map(([key, ref]) => [key, contentOf(ref)]);
  const state = Object(source) === source ? nativeState.get(source) : undefined;
  const content = Object(source) === source ? contents.get(source) : undefined;
  const make = () => {
    const made = {};
    for (const [key, { make: makeValue }] of entries) made[key] = makeValue();
    if (state) nativeState.set(made, state);
    else if (content) contents.set(made, content);
    return made;
  };
  return createRef({ make: retained(make, Boolean(isRetained)) });
}

function serializeArray(array, isRetained) {
  const items = Array.from(array, contentOf);
  return createRef({ make: retained(() => items.map(({ make }) => make()), Boolean(isRetained)), items });
}

function serializeWorklet(object, isRetained) {
  const { make } = contentOf(serializeObject(object));
  return createRef({
    make: retained(() => currentGlobal().__valueUnpacker(make(), "Worklet"), Boolean(isRetained)),
    isWorklet: true,
  });
}

function serializeInitializer(object) {
  const { make } = contentOf(serializeObject(object));
  return createRef({ make: retained(() => currentGlobal().__valueUnpacker(make(), "Handle")) });
}

/** A function of the app. On the UI thread `guard` stands for it, which can't be called there, but passed back. */
function serializeFunction(callback, name) {
  const content = { isFunction: true, callback };
  let guard;
  content.make = () => {
    if (!isUI) return callback;
    if (!guard) {
      guard = ui.__remoteFunctionUnpacker(name || callback.name);
      contents.set(guard, content);
    }
    return guard;
  };
  return createRef(content);
}

function serialize(value, source) {
  if (typeof value === "function") throw new Error("[Worklets] A function of the UI thread can't be copied.");
  if (Object(value) !== value) return serializeValue(value);
  if (value.__workletHash !== undefined) return serializeWorklet(value);
  if (value.__init !== undefined) return serializeInitializer(value);
  return Array.isArray(value) ? serializeArray(value) : serializeObject(value, false, source);
}

function createSynchronizable(initial) {
  const content = { value: initial };
  content.make = () => {
    const copy = {};
    contents.set(copy, content);
    return currentGlobal().__synchronizableUnpacker(copy);
  };
  return createRef(content);
}

function createShareable(host, initial, isSync, decorateHost, decorateGuest) {
  let value;
  const hostValue = () => {
    value ??= { made: ui.__shareableHostUnpacker(deserialize(initial), deserialize(decorateHost)) };
    return value.made;
  };
  const ref = createRef({
    make: () => (isUI ? hostValue() : globalThis.__shareableGuestUnpacker(host, ref, deserialize(decorateGuest))),
  });
  if (isSync) onThread(true, hostValue);
  return ref;
}

function runSync(ref) {
  const { isWorklet, make } = contentOf(ref);
  if (!isWorklet) throw new Error("[Worklets] Only worklets can be executed on a worklet runtime.");
  const result = calledOnUI(() => make()());
  return onThread(false, () => deserialize(result));
}

const onApp = (callback) => void addTimer(() => onThread(false, callback));
const flagOf = (name) => settings.flags[name] ?? false;
const nothing = () => {};

const worklets = {
  loadUnpackers(...sources) {
    for (let index = 0; index < sources.length; index += 3) {
      onUI("an unpacker", () => runOnUI(`(${sources[index]}\n)`)());
    }
  },
  createSerializableString: serializeValue,
  createSerializableNumber: serializeValue,
  createSerializableBoolean: serializeValue,
  createSerializableBigInt: serializeValue,
  createSerializableHostObject: serializeValue,
  createSerializableUndefined: () => serializeValue(undefined),
  createSerializableNull: () => serializeValue(null),
  createSerializableObject: serializeObject,
  createSerializableArray: serializeArray,
  createSerializableMap: (keys, values) =>
    createRef({ make: () => new Map(keys.map((key, index) => [deserialize(key), deserialize(values[index])])) }),
  createSerializableSet: (values) => createRef({ make: () => new Set(values.map(deserialize)) }),
  createSerializableError: (name, message, stack) =>
    createRef({ make: () => Object.assign(new Error(message), { name, stack }) }),
  createSerializableRegExp: (source, flags) => createRef({ make: () => new RegExp(source, flags) }),
  createSerializableTurboModuleLike: (props, proto) =>
    createRef({ make: () => Object.setPrototypeOf(contentOf(serializeObject(props)).make(), proto) }),
  createSerializableInitializer: serializeInitializer,
  createSerializableNonWorkletFunction: serializeFunction,
  createSerializableWorklet: serializeWorklet,
  createSerializableLEGACY: serialize,
  createCustomSerializable: (data, type) =>
    createRef({ make: () => currentGlobal().__customSerializableUnpacker(deserialize(data), type) }),
  registerCustomSerializable(determine, packs, unpacks, type) {
    onThread(true, () => {
      const made = { determine: deserialize(determine), pack: deserialize(packs), unpack: deserialize(unpacks) };
      ui.__customSerializationRegistry[type] = made;
    });
  },
  createShareable,
  createSynchronizable,
  synchronizableGetDirty: (ref) => deserialize(contentOf(ref).value),
  synchronizableGetBlocking: (ref) => deserialize(contentOf(ref).value),
  synchronizableSetBlocking: (ref, value) => void (contentOf(ref).value = value),
  synchronizableLock: nothing,
  synchronizableUnlock: nothing,
  scheduleOnRN(callback, args) {
    const content = contents.get(callback);
    if (!content?.isFunction) throw new Error(`[Worklets] scheduleOnRN was given a function of the UI thread`);
    onApp(() => content.callback(...(args === undefined ? [] : deserialize(args))));
  },
  scheduleOnUI(ref) {
    const { items } = contentOf(ref);
    addTimer(() => items.forEach(({ make }) => onUI("scheduled work", () => make()())));
  },
  runOnUISync: runSync,
  runOnRuntimeSync: (runtime, ref) => runSync(ref),
  runOnRuntimeSyncWithId: (id, ref) => runSync(ref),
  createWorkletRuntime: () => ({}),
  handlePromise(settle, value) {
    const content = contents.get(settle);
    if (content?.isFunction) onApp(() => content.callback(deserialize(value)));
    else settle(deserialize(value));
  },
  reportFatalErrorOnJS: (message, stack) => report("crash", `on the UI thread: ${message}\n${stack}`),
  getStaticFeatureFlag: flagOf,
  setDynamicFeatureFlag: nothing,
  getUIRuntimeHolder: () => ({}),
  getUISchedulerHolder: () => ({}),
};

Object.assign(ui, {
  __workletsModuleProxy: worklets,
  _createSerializableString: serializeValue,
  _createSerializableNumber: serializeValue,
  _createSerializableBoolean: serializeValue,
  _createSerializableBigInt: serializeValue,
  _createSerializableHostObject: serializeValue,
  _createSerializableUndefined: () => serializeValue(undefined),
  _createSerializableNull: () => serializeValue(null),
  _createSerializableArray: (array) => serializeArray(array),
  _createSerializableObject: serializeObject,
  _createSerializableWorklet: (object) => serializeWorklet(object),
  _createSerializableInitializer: serializeInitializer,
  _createSerializableSynchronizable: (ref) => createRef(contentOf(ref)),
});

export function installWorklets() {
  globalThis.__workletsModuleProxy = worklets;
  return true;
}
